import { rowMayExit } from '@/chat/chatMotionRules'
import type { Message } from '@/messaging/messages/records'
import {
  createFreshTracker,
  createMessageKeyer,
  dropPendingTwins,
  isPendingRow,
  type MessageKeyer,
} from './messageKeys'

export interface LeavingRow {
  message: Message
  index: number
}

/** More new rows than this at once slide in as one list, not each by itself. */
export const FRESH_BURST_MAX = 6
/** More rows than this leave at once, without a motion of their own. */
const EXITS_MAX = 3
const NONE: LeavingRow[] = []

/** The rows of one list of messages, and what came with it. */
export interface ListStep {
  /** Newest first. */
  data: Message[]
  /** Those that slide in, newest first; none before the list has settled. */
  fresh: Message[]
  /** The few rows that may be seen leaving, with their old places. */
  leaving: LeavingRow[]
  /** New rows that the user sent, and those of others; system rows are neither. */
  own: number
  incoming: number
}

interface ListMemory {
  keyer: MessageKeyer
  /** From then on new rows are news; before, they belong to the opening of the list. */
  settled: boolean
  step(messages: Message[], myId: number | null | undefined): ListStep
}

/** What a list remembers from one state of its messages to the next. */
export function createListMemory(): ListMemory {
  const keyer = createMessageKeyer()
  const tracker = createFreshTracker()
  // A list may be drawn more than once: it must move the memory on only the first time.
  const steps = new WeakMap<Message[], ListStep>()
  let before: Message[] = []

  const leavingRows = (removed: number, keys: readonly string[]): LeavingRow[] => {
    if (!memory.settled || removed === 0 || removed > EXITS_MAX) return NONE
    const now = new Set(keys)
    return before.flatMap((message, index) =>
      rowMayExit(index) && !now.has(keyer.keyOf(message)) ? { message, index } : [],
    )
  }

  const memory: ListMemory = {
    keyer,
    settled: false,
    step(messages, myId) {
      const held = steps.get(messages)
      if (held) return held
      const data = dropPendingTwins(messages, keyer.has).toReversed()
      keyer.update(data)
      const keys = data.map(keyer.keyOf)
      const pending = new Set(data.filter(isPendingRow).map(keyer.keyOf))
      const { fresh: newest, removed } = tracker.update(keys, (key) => pending.has(key))
      const freshKeys = new Set(memory.settled ? newest : [])
      // They stand among the newest, so the search ends soon.
      const rows: Message[] = []
      for (let at = 0; rows.length < freshKeys.size && at < data.length; at += 1) {
        const row = data[at]
        if (row && freshKeys.has(keyer.keyOf(row))) rows.push(row)
      }
      const written = rows.filter((row) => row.type !== 'system')
      const isBurst = rows.length > FRESH_BURST_MAX
      const mine = written.filter((row) => row.senderId === myId)
      // What was missed may hold what the user wrote elsewhere, and is not news to them.
      const own = (isBurst ? mine.filter(isPendingRow) : mine).length
      const leaving = leavingRows(removed, keys)
      before = data
      const fresh = isBurst ? [] : rows
      const step = { data, fresh, leaving, own, incoming: written.length - mine.length }
      steps.set(messages, step)
      return step
    },
  }
  return memory
}
