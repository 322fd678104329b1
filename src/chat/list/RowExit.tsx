import type { ReactNode } from 'react'
import { entering } from '@/ui/layoutMotion'
import { duration, easing } from '@/ui/motion'
import { Moving } from '@/ui/Moving'

const fadeAway = entering({
  opacity: { from: 1, to: 0, run: { duration: duration.fast, easing: easing.accel } },
})

/** Lets a removed row go before its place closes. */
export const RowExit = ({ children }: { children: ReactNode }) => (
  <Moving entering={fadeAway} style={{ opacity: 0, pointerEvents: 'none' }}>
    {children}
  </Moving>
)
