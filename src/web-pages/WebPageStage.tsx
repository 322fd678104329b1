import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { t } from '@/i18n/text'
import { WebPage } from '@/platform/views/WebPage'
import { KeyboardSpace } from '@/ui/fields/KeyboardSpace'
import { colors } from '@/ui/theme'
import { CallStrip } from './CallStrip'
import { PageCover } from './PageCover'
import type { WebPage as Page } from './useWebPage'

interface Props {
  page: Page
  icon: ReactNode
  title: string
  /** Runs in every page before its own content. */
  script: string
  autoplay?: boolean
  scrollbars?: boolean
}

export function WebPageStage({ page, icon, title, script, autoplay, scrollbars }: Props) {
  const insets = useSafeAreaInsets()
  const { view, status } = page
  const edges = {
    paddingTop: insets.top,
    paddingBottom: insets.bottom,
    paddingLeft: insets.left,
    paddingRight: insets.right,
  }
  return (
    <View style={styles.root}>
      {/* Reckons with a place that begins at the top of the window. */}
      <KeyboardSpace hasBarRoom>
        <View style={[styles.stage, edges]}>
          <CallStrip />
          <View style={styles.stage}>
            {view && (
              <WebPage
                key={page.load}
                {...view}
                {...page.events}
                title={title}
                script={script}
                autoplay={autoplay}
                scrollbars={scrollbars}
              />
            )}
            {status !== 'ready' && (
              <PageCover
                icon={icon}
                title={title}
                failedText={t('games.loadFailed')}
                error={status === 'error'}
                slow={page.isSlow}
                onRetry={page.reload}
                onClose={page.close}
              />
            )}
          </View>
        </View>
      </KeyboardSpace>
    </View>
  )
}

const styles = StyleSheet.create({
  root: { flex: 1, backgroundColor: colors.bgPrimary },
  stage: { flex: 1 },
})
