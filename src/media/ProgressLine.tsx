import { useEffect, useRef } from 'react'
import { StyleSheet, View } from 'react-native'
import { TransitionView } from '@/platform/views/TransitionView'
import { transition } from '@/ui/motion/transition'
import { colors } from '@/ui/theme'
import { glideFor } from './glideRules'

interface ProgressLineProps {
  share: number
  playing: boolean
  duration: number
  rate: number
}

/** Moves by itself between the player's reports: screens that lie under others keep theirs. */
export function ProgressLine({ share, playing, duration, rate }: ProgressLineProps) {
  const last = useRef(share)
  const { ms, linear } = glideFor(last.current, share, playing, duration, rate)
  useEffect(() => {
    last.current = share
  }, [share])
  return (
    <View style={styles.line}>
      <TransitionView
        style={[
          styles.fill,
          transition('transform', ms, linear ? 'linear' : 'ease-out'),
          { transform: [{ scaleX: share }] },
        ]}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  line: { position: 'absolute', left: 0, right: 0, bottom: -1, height: 2, pointerEvents: 'none' },
  fill: { flex: 1, transformOrigin: 'left', backgroundColor: colors.accent },
})
