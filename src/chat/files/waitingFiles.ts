import { accountIndex, subscribeAccounts } from '@/core/session/heldAccounts'
import { isRecord, parseJson } from '@/core/unknownValues'
import { OUTBOX_MAX_AGE_MS } from '@/messaging/chats/outboxRules'
import { removeCopy } from '@/platform/media/tempCopy'
import { files } from '@/platform/storage/files'

/** What the user has sent and the service does not have yet. */
export interface Waiting {
  clientId: string
  /** Of its `FileTarget`. */
  place: string
  replyTo: number | null
  /** Epoch ms. */
  at: number
}

interface WaitingKind<Entry> {
  name: string
  /** Looks at what only this kind has. */
  isWhole: (entry: Record<string, unknown>) => boolean
  /** The files that are removed with it: a photo in the gallery is none of them. */
  copiesOf: (entry: Entry) => string[]
}

/** Outlives the app, each account's in a file of its own. */
export function waitingFiles<Entry extends Waiting>({ name, isWhole, copiesOf }: WaitingKind<Entry>) {
  const nameOf = (userId: number) => `tavik-${name}-${userId}.json`

  const isEntry = (value: unknown): value is Entry =>
    isRecord(value) &&
    typeof value.clientId === 'string' &&
    typeof value.place === 'string' &&
    typeof value.at === 'number' &&
    isWhole(value)

  function stored(userId: number): Entry[] {
    const entries = parseJson(files.read(nameOf(userId)))
    return Array.isArray(entries) ? entries.filter(isEntry) : []
  }

  function store(userId: number, entries: Entry[]): void {
    if (entries.length > 0) files.write(nameOf(userId), JSON.stringify(entries))
    else files.remove(nameOf(userId))
  }

  function drop(userId: number, entry: Entry): void {
    store(
      userId,
      stored(userId).filter(({ clientId }) => clientId !== entry.clientId),
    )
    copiesOf(entry).forEach(removeCopy)
  }

  let held = accountIndex().ids
  subscribeAccounts(() => {
    const { ids } = accountIndex()
    const gone = held.filter((id) => !ids.includes(id))
    held = ids
    for (const id of gone) for (const entry of stored(id)) drop(id, entry)
  })

  return {
    add: (userId: number, entry: Entry): void => store(userId, [...stored(userId), entry]),
    drop,
    /** The oldest first. Texts as old as those that it leaves out are given up as well. */
    all(userId: number): Entry[] {
      const isOld = ({ at }: Entry) => Date.now() - at >= OUTBOX_MAX_AGE_MS
      for (const entry of stored(userId).filter(isOld)) drop(userId, entry)
      return stored(userId)
    },
  }
}
