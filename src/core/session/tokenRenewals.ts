import { windowWork } from '@/platform/storage/windowWork'
import { accountInFront } from './accountTokens'
import { followOthers } from './heldAccounts'

/** Requests under way whose answers may bring a new token; the old one may have ended already. */
const underWay = new Set<Promise<void>>()

const nameOf = (userId: number) => `tavik.renewal.${userId}`

/** `asking` lasts until the new token is stored, where the other windows find it. */
export function noteRenewal(userId: number, asking: Promise<unknown>): void {
  const end = () => void underWay.delete(settled)
  const settled: Promise<void> = asking.then(end, end)
  underWay.add(settled)
  windowWork.announce(nameOf(userId), settled)
}

/** Resolves once no request under way, in any window, can still change the account's token. Never rejects. */
export async function settleTokenChanges(userId: number | null = accountInFront()): Promise<void> {
  await Promise.all(underWay)
  if (userId === null) return
  const hasOthers = await windowWork.finished(nameOf(userId)).catch(() => true)
  if (hasOthers) await followOthers()
}
