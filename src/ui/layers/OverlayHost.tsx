import { usePathname } from 'expo-router'
import { memo, useEffect, useRef, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { ReducedMotionConfig, ReduceMotion, useReducedMotion } from 'react-native-reanimated'
import { backKey } from '@/platform/screen/backKey'
import { useReduceMotionKnown } from '@/ui/motion/motion'
import { useCoverBelow } from './coverBelow'
import { LayerTouches, SecondTapCatcher } from './LayerTouches'
import {
  closeAllOverlays,
  overlayBack,
  type OverlayEntry,
  overlayFns,
  useOverlayOpen,
  useOverlayStore,
} from './overlay'

const Slot = memo(function Slot({ entry }: { entry: OverlayEntry }) {
  const { id, closing, hidden, render, opts } = entry
  const view = useRef<View>(null)
  useCoverBelow(view, !closing && !hidden && opts.covers === true)
  // What only plays is closed from the start, and never in the way.
  const [wasOpen] = useState(!closing)
  const content = render({ id, closing, ...overlayFns(id) })
  return (
    <View
      ref={view}
      style={[StyleSheet.absoluteFill, hidden && styles.hidden]}
      pointerEvents={wasOpen ? 'box-none' : 'none'}
    >
      {wasOpen ? <LayerTouches leaving={closing}>{content}</LayerTouches> : content}
    </View>
  )
})

/** The runtime reads the system's setting once; this carries later changes to it. */
export function ReduceMotionSync() {
  const runtimeReduces = useReducedMotion()
  const reduce = useReduceMotionKnown()
  if (reduce === null || reduce === runtimeReduces) return null
  return <ReducedMotionConfig mode={reduce ? ReduceMotion.Always : ReduceMotion.Never} />
}

/** Draws the overlays above every screen. */
export function OverlayHost() {
  const entries = useOverlayStore((state) => state.entries)
  const open = useOverlayOpen()
  const path = usePathname()

  useEffect(() => (open ? backKey.listen(overlayBack) : undefined), [open])
  useEffect(() => closeAllOverlays({ exceptKeepOnRouteChange: true }), [path])

  return (
    <>
      <ReduceMotionSync />
      {entries.length > 0 && (
        <View style={StyleSheet.absoluteFill} pointerEvents="box-none">
          {entries.map((entry) => (
            <Slot key={entry.id} entry={entry} />
          ))}
        </View>
      )}
      <SecondTapCatcher />
    </>
  )
}

const styles = StyleSheet.create({ hidden: { display: 'none' } })
