import type { LegendListRef } from '@legendapp/list/react-native'
import type { ReactNode, RefObject } from 'react'

export interface RowGlideProps {
  view: RefObject<LegendListRef | null>
  /** A new record for each new state of the rows. */
  rows: object
  /** Until then rows take their places at once. */
  settled: boolean
  children: ReactNode
}
