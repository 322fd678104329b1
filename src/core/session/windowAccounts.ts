import { ownWindow } from '@/platform/storage/ownWindow'
import { secrets } from '@/platform/storage/secrets'
import { readEntry, TOKEN_PREFIX } from './accountEntries'
import { type AccountIndex, EMPTY_INDEX, mergeIndexes, parseIndex, serializeIndex } from './accountIndex'

// The windows of the app share their accounts. Which one is in front, each knows for itself.

const FRONT_NOTE = 'tavik.front'
const INDEX_KEY = 'tavik.accounts'

/** As the store held it when this window last saw it. */
let seen: AccountIndex = EMPTY_INDEX

export const frontOfWindow = (): number => Number(ownWindow.read(FRONT_NOTE))
export const noteFront = (id: number | null): void => ownWindow.write(FRONT_NOTE, String(id))

export async function readIndex(): Promise<AccountIndex | null> {
  const stored = parseIndex(await readEntry(INDEX_KEY))
  seen = stored ?? EMPTY_INDEX
  return stored
}

/** This window's index with what others have changed; `own` is asked only when the store has answered. */
export async function withOthersChanges(own: () => AccountIndex): Promise<AccountIndex> {
  const stored = parseIndex(await readEntry(INDEX_KEY))
  if (!stored) return own()
  const merged = mergeIndexes(seen, own(), stored)
  seen = stored
  return merged
}

export async function writeIndex(index: AccountIndex): Promise<void> {
  seen = index
  await secrets.set(INDEX_KEY, serializeIndex(index))
}

/** Another window has signed in or out, or has got a new token. */
export function onOthersChange(listener: () => void): void {
  secrets.listen((key) => {
    if (key === INDEX_KEY || key.startsWith(TOKEN_PREFIX)) listener()
  })
}
