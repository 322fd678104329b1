import { useCallback, useEffect, useRef, useState } from 'react'
import type { LayoutChangeEvent } from 'react-native'
import { useAnimatedStyle, useSharedValue, withSpring } from 'react-native-reanimated'
import { scheduleOnRN } from 'react-native-worklets'
import { useLatest } from '@/ui/useLatest'
import {
  sameSpan,
  type SelectorMode,
  selectorRest,
  selectorTarget,
  type Span,
  stillKey,
  widthMove,
} from './listMotionRules'
import { spring, type SpringPreset } from './motion'

interface SelectorOptions {
  mode?: SelectorMode
  /** Width of the bar in mode 'center'. */
  barWidth?: number
  config?: SpringPreset
}

interface Settled {
  span: Span | null
  key: number
}

/**
 * The sliding indicator under the selected tab. It springs while it moves; at rest its place stands in a
 * plain style under a new `key`, and depends on no animated value.
 */
export function useSelector(
  current: string,
  { mode = 'fill', barWidth = 18, config = spring.selector }: SelectorOptions = {},
) {
  const x = useSharedValue(0)
  const width = useSharedValue(0)
  const shown = useSharedValue(0)
  const [settled, setSettled] = useState<Settled>({ span: null, key: 0 })

  const spans = useRef(new Map<string, Span>())
  const move = useRef({ number: 0, pending: 0, placed: false, lastWidth: null as number | null })
  const still = useRef<string | null>(null)

  const settle = useCallback((span: Span) => {
    setSettled((old) => (sameSpan(old.span, span) ? old : { span, key: old.key + 1 }))
  }, [])

  const partDone = useCallback(
    (number: number, span: Span) => {
      if (number !== move.current.number) return
      move.current.pending -= 1
      if (move.current.pending === 0) settle(span)
    },
    [settle],
  )

  const moveTo = useLatest((id: string, mayAnimate: boolean) => {
    const target = selectorTarget(spans.current.get(id), mode, barWidth)
    if (!target) return
    const state = move.current
    const number = ++state.number
    const animated = mayAnimate && state.placed
    const sprung = (to: number) =>
      withSpring(to, config, (finished) => {
        if (finished) scheduleOnRN(partDone, number, target)
      })

    const widens = widthMove(mode, animated, target.width, state.lastWidth)
    if (widens === 'set') width.set(target.width)
    if (widens === 'spring') width.set(sprung(target.width))
    state.lastWidth = target.width
    state.pending = widens === 'spring' ? 2 : 1

    if (animated) {
      x.set(sprung(target.x))
      return
    }
    x.set(target.x)
    shown.set(1)
    state.placed = true
    settle(target)
  })

  useEffect(() => {
    still.current = stillKey(still.current, current)
    moveTo(current, still.current === null)
  }, [current, moveTo])

  const layoutChanged = useLatest((id: string, { nativeEvent: { layout } }: LayoutChangeEvent) => {
    const span = { x: layout.x, width: layout.width }
    if (sameSpan(spans.current.get(id), span)) return
    spans.current.set(id, span)
    if (id === current) moveTo(id, still.current !== id)
  })
  const onLayoutFor = useCallback(
    (id: string) => (event: LayoutChangeEvent) => layoutChanged(id, event),
    [layoutChanged],
  )
  const snap = useCallback((id: string) => {
    still.current = id
  }, [])

  const moving = useAnimatedStyle(() => ({
    opacity: shown.get(),
    width: width.get(),
    transform: [{ translateX: x.get() }],
  }))
  return {
    style: [moving, settled.span && selectorRest(settled.span)],
    key: settled.key,
    onLayoutFor,
    snap,
  }
}
