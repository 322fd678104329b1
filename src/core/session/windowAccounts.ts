import { ownWindow } from '@/platform/storage/ownWindow'
import { secrets } from '@/platform/storage/secrets'
import { lastSeen, readEntry, TOKEN_PREFIX, writeEntry } from './accountEntries'
import { type AccountIndex, EMPTY_INDEX, mergeIndexes, parseIndex, serializeIndex } from './accountIndex'

// The windows of the app share their accounts. Which one is in front, each knows for itself.

const FRONT_NOTE = 'tavik.front'
const INDEX_KEY = 'tavik.accounts'

export const frontOfWindow = (): number => Number(ownWindow.read(FRONT_NOTE))
export const noteFront = (id: number | null): void => ownWindow.write(FRONT_NOTE, String(id))

export const readIndex = async (): Promise<AccountIndex | null> => parseIndex(await readEntry(INDEX_KEY))

/** This window's index with what others have changed; `own` is asked only when the store has answered. */
export async function withOthersChanges(own: () => AccountIndex): Promise<AccountIndex> {
  const before = parseIndex(lastSeen(INDEX_KEY)) ?? EMPTY_INDEX
  const stored = await readIndex()
  return stored ? mergeIndexes(before, own(), stored) : own()
}

export const writeIndex = (index: AccountIndex): Promise<void> => writeEntry(INDEX_KEY, serializeIndex(index))

/** Another window has signed in or out, or has got a new token. */
export function onOthersChange(listener: () => void): void {
  secrets.listen((key) => {
    if (key === INDEX_KEY || key.startsWith(TOKEN_PREFIX)) listener()
  })
}
