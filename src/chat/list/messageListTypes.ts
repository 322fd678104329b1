import type { ReactElement } from 'react'
import type { Message } from '@/messaging/messages/records'
import type { LeavingRow } from './listMemory'
import type { ListPlace } from './useListPlace'

export interface MessageListInput {
  /** As the store holds them: oldest first, the pending ones last. */
  messages: Message[]
  myId: number | null | undefined
}

/** What `useMessageList` gives: `MessageList` takes it whole, the screen reads the rest. */
export interface MessageListState extends Omit<ListPlace, 'toRow'> {
  /** Newest first. */
  data: Message[]
  /** Rows that have just been removed; the list lets them be seen leaving. */
  leaving: LeavingRow[]
  /** False while the list opens. */
  settled: boolean
  /** Stays the same when the service confirms a row. */
  keyOf: (message: Message) => string
  /** False when the message is not loaded. */
  jumpTo: (messageId: number) => boolean
  /** When the row was jumped to, epoch ms, or 0. */
  highlightOf: (messageId: number) => number
  selected: ReadonlySet<number>
  selecting: boolean
  /** Oldest first. */
  selectedMessages: Message[]
  startSelect: (ids: number | readonly number[]) => void
  toggleSelect: (message: Message) => void
  toggleSelectMany: (ids: readonly number[]) => void
  clearSelect: () => void
}

export interface MessageListProps {
  list: MessageListState
  /**
   * Draws one row, as `useRowRenderer` does; `index` is its place in `list.data`, 0 the newest. Rows are asked
   * for again when this function changes.
   */
  renderRow: (message: Message, index: number) => ReactElement
  /** The oldest loaded row comes near. */
  onNearOldest?: () => void
  /** Shows a spinner at the oldest end. */
  loadingOlder?: boolean
  scrollEnabled?: boolean
}

export interface MessageCellProps {
  /** `keyOf` the row. */
  cellKey: string
  /** The day that begins with this row, or ''. */
  dateLabel: string
  /** None for a row that another one draws with its album. */
  children?: ReactElement | null
}
