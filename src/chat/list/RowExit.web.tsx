import { type ReactNode, useLayoutEffect, useRef } from 'react'
import { duration, reduceMotionNow } from '@/ui/motion/motion'

const CLOSE = { duration: duration.base, easing: 'ease-out', fill: 'forwards' } as const

/** Lets a removed row shrink away under the rows that close up. */
export function RowExit({ children }: { children: ReactNode }) {
  const row = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    if (!row.current || reduceMotionNow()) return
    const height = `${row.current.offsetHeight}px`
    row.current.animate(
      [
        { height, opacity: 1 },
        { opacity: 0, offset: 0.6 },
        { height: 0, opacity: 0 },
      ],
      CLOSE,
    )
  }, [])
  return (
    <div ref={row} inert style={{ display: 'flex', flexDirection: 'column', overflow: 'hidden' }}>
      {children}
    </div>
  )
}
