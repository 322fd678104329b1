import type { ReactNode } from 'react'
import { entering } from '@/ui/motion/layoutMotion'
import { duration, easing } from '@/ui/motion/motion'
import { Moving } from '@/ui/motion/Moving'

const fadeAway = entering({
  opacity: { from: 1, to: 0, run: { duration: duration.fast, easing: easing.accel } },
})

/** Lets a removed row go before its place closes. */
export const RowExit = ({ children }: { children: ReactNode }) => (
  <Moving entering={fadeAway} style={{ opacity: 0, pointerEvents: 'none' }}>
    {children}
  </Moving>
)
