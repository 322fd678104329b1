import type { ReactNode, RefObject } from 'react'
import type { RowScrollerHandle } from './rowScrollerTypes'

export interface RowGlideProps {
  scroller: RefObject<RowScrollerHandle | null>
  /** A new record for each new state of the rows. */
  rows: object
  /** Until then rows take their places at once. */
  settled: boolean
  children: ReactNode
}
