import { type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { popIn, swapIn } from '@/ui/motion/chatAnim'
import { entering } from '@/ui/motion/layoutMotion'
import { duration, easing } from '@/ui/motion/motion'
import { Moving } from '@/ui/motion/Moving'
import { useWaited } from '@/ui/useSettled'

const FADE_OUT = { duration: duration.fast, easing: easing.accel }
const fadeAway = entering({ opacity: { from: 1, to: 0, run: FADE_OUT } })

interface ChangeProps {
  /** Names what the children say. */
  id: string
  children: ReactNode
}

/**
 * Fades from one content to the next. Until its first change it draws the children alone: long lists are
 * full of parts that never change.
 */
export function ChangeFade({ id, children }: ChangeProps) {
  const last = useRef(children)
  const [shown, setShown] = useState({ id, before: null as ReactNode })
  if (shown.id !== id) setShown({ id, before: last.current })
  useLayoutEffect(() => {
    last.current = children
  })
  if (!shown.before) return children
  return (
    <View>
      <Leaving key={`${id}-before`}>{shown.before}</Leaving>
      <Moving key={id} entering={swapIn}>
        {children}
      </Moving>
    </View>
  )
}

function Leaving({ children }: { children: ReactNode }) {
  const gone = useWaited(FADE_OUT.duration)
  if (gone) return null
  return (
    <Moving entering={fadeAway} style={styles.leaving} aria-hidden>
      {children}
    </Moving>
  )
}

/** Pops every content in but the first. */
export function ChangePop({ id, children }: ChangeProps) {
  const [first, setFirst] = useState<string | null>(id)
  if (first !== null && first !== id) setFirst(null)
  if (first !== null) return children
  return (
    <Moving key={id} entering={popIn}>
      {children}
    </Moving>
  )
}

const styles = StyleSheet.create({
  leaving: { ...StyleSheet.absoluteFill, opacity: 0, pointerEvents: 'none' },
})
