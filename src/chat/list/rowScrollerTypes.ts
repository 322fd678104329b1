import type { ReactElement, Ref } from 'react'
import type { LayoutChangeEvent, NativeScrollEvent, NativeSyntheticEvent } from 'react-native'
import type { Message } from '@/messaging/messages/records'

/** In px from the oldest end of the list. */
interface ScrollerPlace {
  top: number
  /** Of what is seen. */
  height: number
  /** Of the whole list. */
  length: number
}

/** Where the view begins, whatever the heights of the rows. */
export interface TopRow {
  key: string
  /** So much of the row is out of sight, in px; below 0 it begins that far down. */
  above: number
  height: number
}

export interface RowScrollerHandle {
  /** null until the list has been laid out. */
  place: () => ScrollerPlace | null
  /** None while it still goes along with what came. */
  distanceFromEnd: () => number
  /** It goes along with the newest end by itself. */
  followsEnd: () => boolean
  topOf: (key: string) => number | undefined
  topRow: () => TopRow | null
  /** Lets the view begin there. */
  leapToRow: (row: TopRow) => Promise<void>
  /** Holds it there, or at the newest end, while rows get new heights. */
  keep: (place: TopRow | 'end') => Promise<void>
  leapTo: (top: number) => Promise<void>
  toEnd: (animated: boolean) => Promise<void>
  /** Scrolls until the row stands in the middle, or begins at the top when it has no room. */
  toRow: (key: string) => Promise<void>
  /** The elements of the page that hold the rows; a browser has them, a phone none. */
  rowElements: () => HTMLElement | null
}

export interface RowScrollerProps {
  ref: Ref<RowScrollerHandle>
  /** Oldest first. */
  rows: Message[]
  keyOf: (row: Message) => string
  renderRow: (row: Message, place: number) => ReactElement
  /** Stands before the oldest row. */
  oldestEnd: ReactElement
  /** The oldest row comes near. */
  onNearOldest?: () => void
  onScroll: (event: NativeSyntheticEvent<NativeScrollEvent>) => void
  /** A finger begins to scroll. */
  onDrag: () => void
  onLayout: (event: LayoutChangeEvent) => void
  /** A row has got another height. */
  onRowHeight: () => void
  scrollEnabled: boolean
  /** Until then rows take their places at once. */
  settled: boolean
  /** Else a view that gets higher would be pushed to the newest end. */
  atBottom: boolean
}
