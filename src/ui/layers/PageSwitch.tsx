import { type ReactNode, useRef } from 'react'
import type { StyleProp, ViewStyle } from 'react-native'
import { entering, exiting } from '@/ui/motion/layoutMotion'
import { duration, easing } from '@/ui/motion/motion'
import { Moving } from '@/ui/motion/Moving'

const SLIDE = { duration: 240, easing: easing.m3Standard }
const LEAVE = { duration: duration.fast, easing: easing.accel }
const SHIFT = 0.35

const pageIn = (share: number) =>
  entering({ opacity: { from: 0, to: 1, run: SLIDE }, x: { from: { share }, to: 0, run: SLIDE } })
const FROM_RIGHT = pageIn(SHIFT)
const FROM_LEFT = pageIn(-SHIFT)
const PAGE_OUT = exiting({
  opacity: { from: 1, to: 0, run: LEAVE },
  scale: { from: 1, to: 0.97, run: LEAVE },
})

interface PageSwitchProps {
  pageKey: string
  /** The way the next page comes in. */
  direction?: 'forward' | 'back'
  children: ReactNode
  style?: StyleProp<ViewStyle>
}

/** Swaps one page for another inside a fixed frame; the first page is simply there. */
export function PageSwitch({ pageKey, direction = 'forward', children, style }: PageSwitchProps) {
  const firstKey = useRef(pageKey)
  const switched = useRef(false)
  if (pageKey !== firstKey.current) switched.current = true

  const slideIn = direction === 'back' ? FROM_LEFT : FROM_RIGHT
  return (
    <Moving key={pageKey} entering={switched.current ? slideIn : undefined} exiting={PAGE_OUT} style={style}>
      {children}
    </Moving>
  )
}
