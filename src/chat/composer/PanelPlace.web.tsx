import { useLayoutEffect, useRef, useSyncExternalStore } from 'react'
import { StyleSheet, type View } from 'react-native'
import { softKeyboard } from '@/platform/keyboard/softKeyboard'
import { elementOf } from '@/platform/views/elementOf.web'
import { LightView } from '@/platform/views/lightViews'
import { duration, reduceMotionNow } from '@/ui/motion/motion'
import { useLatest } from '@/ui/useLatest'
import type { PanelPlaceProps } from './panelPlaceTypes'

const OUT_QUINT = 'cubic-bezier(0.23, 1, 0.32, 1)'

/** As high as the part of the panel that the keyboard does not fill, so that the composer stays put. */
export function PanelPlace({ open, height, overKeyboard, onGone, children }: PanelPlaceProps) {
  // A browser tells of the keyboard once it has come or gone, and the room for it changes in the same step.
  const covered = useSyncExternalStore(softKeyboard.listen, softKeyboard.height, softKeyboard.height)
  const full = Math.max(0, height - covered)
  const view = useRef<View>(null)
  const motion = useRef<Animation>(undefined)

  const move = useLatest(() => {
    const element = elementOf(view.current)
    if (!element || reduceMotionNow() || (open && overKeyboard)) {
      // The one who asks learns only after this step that it was closed.
      if (!open) queueMicrotask(onGone)
      return
    }
    const isMoving = motion.current?.playState === 'running'
    const from = isMoving ? element.offsetHeight : open ? 0 : full
    motion.current?.cancel()
    motion.current = element.animate([{ height: `${from}px` }, { height: `${open ? full : 0}px` }], {
      duration: open ? duration.short : duration.fast,
      easing: OUT_QUINT,
    })
    if (!open) motion.current.onfinish = onGone
  })
  useLayoutEffect(move, [open, move])

  return (
    <LightView ref={view} style={[styles.place, { height: open ? full : 0 }]}>
      {children}
    </LightView>
  )
}

const styles = StyleSheet.create({ place: { overflow: 'hidden' } })
