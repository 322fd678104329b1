import { useEffect } from 'react'
import { type AccountSummary, type CoverPoint, type SwitchCover, useAccounts } from './useAccounts'

export const COVER_SETTLE_MS = 2000
export const COVER_MAX_MS = 6000

type Timer = ReturnType<typeof setTimeout>
let covers = 0
let longest: Timer | undefined
let settle: Timer | undefined
let readPoint = (): CoverPoint => ({ status: 'booting', userId: null })

function stopTimers(): void {
  clearTimeout(longest)
  clearTimeout(settle)
  settle = undefined
}

/** The chat store needs the cover, so the cover is told where to read the chat store. */
export function setCoverPointSource(read: () => CoverPoint): void {
  readPoint = read
}

export function coverPointNow(): CoverPoint {
  return readPoint()
}

/** Hides the app while it moves to another account, or to the sign-in screen when `to` is null. */
export function holdCover(to: AccountSummary | null, from: CoverPoint): void {
  stopTimers()
  covers += 1
  const seq = covers
  useAccounts.setState({ cover: { to, from, seq } })
  longest = setTimeout(() => releaseCover(seq), COVER_MAX_MS)
}

export function releaseCover(seq?: number): void {
  const { cover } = useAccounts.getState()
  if (!cover || (seq !== undefined && cover.seq !== seq)) return
  stopTimers()
  useAccounts.setState({ cover: null })
}

export function coverEndsAt(cover: SwitchCover | null, { status, userId }: CoverPoint): boolean {
  if (!cover || (status !== 'signedIn' && status !== 'signedOut')) return false
  return status !== cover.from.status || userId !== cover.from.userId
}

export function coverScreenMounted(point: CoverPoint): void {
  const { cover } = useAccounts.getState()
  if (!cover || settle !== undefined || !coverEndsAt(cover, point)) return
  settle = setTimeout(() => releaseCover(cover.seq), COVER_SETTLE_MS)
}

export function coverScreenShown(point: CoverPoint): void {
  if (coverEndsAt(useAccounts.getState().cover, point)) releaseCover()
}

/**
 * For the first screen behind each guard: the cover goes soon after it has come up, even when its
 * transition never reports an end. The root layout tells of the transitions themselves.
 */
export function useCoverRelease(): void {
  useEffect(() => coverScreenMounted(coverPointNow()), [])
}
