import type { ReactNode } from 'react'
import { rowSlideIn } from '@/ui/motion/chatAnim'
import { Moving } from '@/ui/motion/Moving'

/** Lets a new row rise to its place at the newest end. */
export const RowEntrance = ({ children }: { children: ReactNode }) => (
  <Moving entering={rowSlideIn}>{children}</Moving>
)
