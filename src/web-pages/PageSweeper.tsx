import { useEffect } from 'react'
import { StyleSheet } from 'react-native'
import { WebPage } from '@/platform/views/WebPage'
import { FadedView } from '@/ui/motion/FadedView'
import { forgetHtml } from './bootPage'
import { pageSwept, sweepGivenUp, usePageSweep } from './pageSweep'
import { bootBaseUrl } from './webPageRules'

/** Without an answer by then the service can't be reached. */
const GIVE_UP_MS = 15_000

const never = () => false
const always = () => true

/** Mounted for good: what it cleans up may belong to an account that has just left. */
export function PageSweeper() {
  const isDue = usePageSweep(({ open, isDue }) => isDue && open === 0)
  useEffect(() => {
    if (!isDue) return
    const timer = setTimeout(sweepGivenUp, GIVE_UP_MS)
    return () => clearTimeout(timer)
  }, [isDue])
  if (!isDue) return null
  return (
    <FadedView away style={styles.hidden}>
      <WebPage
        html={forgetHtml()}
        baseUrl={bootBaseUrl()}
        script="true"
        onMessage={pageSwept}
        mayLoad={never}
        mayStart={always}
        onOpenWindow={never}
        onFail={sweepGivenUp}
      />
    </FadedView>
  )
}

const styles = StyleSheet.create({ hidden: { position: 'absolute', width: 1, height: 1, opacity: 0 } })
