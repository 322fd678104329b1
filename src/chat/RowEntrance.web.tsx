import { type ReactNode, useLayoutEffect, useRef } from 'react'
import { duration, reduceMotionNow } from '@/ui/motion'

const RISE = {
  duration: duration.base,
  easing: 'cubic-bezier(0.199, 0.011, 0.279, 0.91)',
  composite: 'add',
} as const

/** Lets a new row push the others up: the list stands at its end already, so all of them rise as one. */
export function RowEntrance({ children }: { children: ReactNode }) {
  const row = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    const place = row.current?.parentElement
    if (!place || reduceMotionNow()) return
    const rows = place.parentElement
    // Rows that stand too low for a moment would count as more to scroll to.
    if (rows?.parentElement) rows.parentElement.style.overflow = 'clip'
    const below = `translateY(${place.offsetHeight}px)`
    rows?.animate([{ transform: below }, { transform: 'translateY(0)' }], RISE)
  }, [])
  return (
    <div ref={row} style={{ display: 'flex', flexDirection: 'column' }}>
      {children}
    </div>
  )
}
