import { type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { View } from 'react-native'
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated'
import { easing } from '@/ui/motion/motion'
import { type CellMove, GLIDE_MS, moveOffset, restingInner, restingSlop } from './listMoveRules'

const GLIDE = { duration: GLIDE_MS, easing: easing.decel }

/** The sum of all moves so far. */
function useOuter({ seq, shift, limit }: CellMove): number {
  const [taken, setTaken] = useState({ seq, outer: 0 })
  if (taken.seq === seq) return taken.outer
  const outer = shift ? moveOffset(taken.outer, shift, limit) : taken.outer
  setTaken({ seq, outer })
  return outer
}

/**
 * Lets a row glide from its old place. A move sets the outer offset together with the new order, so that the
 * row still shows where it was; the inner one then glides back by as much. Nothing is ever set back: the two
 * could not be in the same frame.
 */
export function Glide({ move, children }: { move: CellMove; children: ReactNode }) {
  const outer = useOuter(move)
  const inner = useSharedValue(0)
  const rested = useRef(0)

  useLayoutEffect(() => {
    if (rested.current === outer) return
    rested.current = outer
    inner.set(withTiming(restingInner(outer), GLIDE))
  }, [outer, inner])

  const glide = useAnimatedStyle(() => ({ transform: [{ translateY: inner.get() }] }))
  return (
    <View
      style={{ transform: [{ translateY: outer }] }}
      hitSlop={restingSlop(outer)}
      pointerEvents="box-none"
      collapsable={false}
    >
      <Animated.View style={glide} pointerEvents="box-none" collapsable={false}>
        {children}
      </Animated.View>
    </View>
  )
}
