import {
  type ComponentProps,
  createContext,
  type ReactNode,
  use,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import type { View } from 'react-native'
import Animated from 'react-native-reanimated'
import { elementOf } from '@/platform/views/elementOf.web'
import { useLatest } from '@/ui/useLatest'
import type { Played, RowLayout } from './layoutMotion.web'
import { reduceMotionNow } from './motion'

// The animation library's own way in a browser takes elements out of the layout once they have come, and
// lets them leave from where they once stood.

interface Scope {
  coming: boolean
  going: boolean
}

const ScopeContext = createContext<Scope>({ coming: false, going: false })

/** What stands in it when it comes does not enter by itself, and does not leave by itself when it goes. */
export function MotionScope({ children }: { children: ReactNode }) {
  const [scope] = useState<Scope>({ coming: true, going: false })
  // Effects run from the inside out, so all that came along has passed; clean-ups from the outside in.
  useLayoutEffect(() => {
    scope.coming = false
    scope.going = false
    return () => {
      scope.going = true
    }
  }, [scope])
  return <ScopeContext value={scope}>{children}</ScopeContext>
}

const play = (element: HTMLElement, { frames, duration }: Played) => element.animate(frames, { duration })

/**
 * What moves just as a dialog above it closes can stay out of reach in Chromium, as if it still lay below: it
 * keeps the style of before until its own one is touched.
 */
function refreshAfter(motion: Animation, { style }: HTMLElement): void {
  motion.onfinish = () => {
    const { outline } = style
    style.outline = '0px solid'
    style.outline = outline
  }
}

/** Lets an element that React has taken out leave from its old place. */
function leave(element: HTMLElement, exit: Played): void {
  const parent = element.offsetParent
  const { offsetLeft, offsetTop, offsetWidth, offsetHeight } = element
  queueMicrotask(() => {
    // Gone together with all around it, or back already.
    if (!parent?.isConnected || element.isConnected) return
    element.inert = true
    element.removeAttribute('data-testid')
    Object.assign(element.style, {
      position: 'absolute',
      left: `${offsetLeft}px`,
      top: `${offsetTop}px`,
      width: `${offsetWidth}px`,
      height: `${offsetHeight}px`,
      margin: '0',
      pointerEvents: 'none',
    })
    parent.append(element)
    play(element, exit).onfinish = () => element.remove()
  })
}

interface Place {
  left: number
  top: number
}

function glide(element: HTMLElement, from: Place, to: Place, { duration, left }: RowLayout): void {
  const x = from.left - to.left
  const y = from.top - to.top
  if (x === 0 && y === 0) return
  const frames = left.map((part) => ({ transform: `translate(${x * part}px, ${y * part}px)` }))
  // On top of what an earlier glide has left to go.
  refreshAfter(element.animate(frames, { duration, composite: 'add' }), element)
}

interface MovingProps extends Omit<ComponentProps<typeof Animated.View>, 'entering' | 'exiting' | 'layout'> {
  entering?: Played
  exiting?: Played
  layout?: RowLayout
}

/** A view that comes, goes and changes its place with the motions made by `layoutMotion`. */
export function Moving({ entering, exiting, layout, ...rest }: MovingProps) {
  const scope = use(ScopeContext)
  const view = useRef<View>(null)
  const first = useRef(entering)
  const last = useLatest(() => exiting)
  const place = useRef<Place | null>(null)

  useLayoutEffect(() => {
    const element = elementOf(view.current)
    if (!element) return
    if (first.current && !scope.coming && !reduceMotionNow())
      refreshAfter(play(element, first.current), element)
    return () => {
      const exit = last()
      if (exit && !scope.going && !reduceMotionNow()) leave(element, exit)
    }
  }, [scope, last])

  useLayoutEffect(() => {
    const element = elementOf(view.current)
    if (!element || !layout) return
    const now = { left: element.offsetLeft, top: element.offsetTop }
    if (place.current && !reduceMotionNow()) glide(element, place.current, now, layout)
    place.current = now
  })

  return <Animated.View ref={view} {...rest} />
}
