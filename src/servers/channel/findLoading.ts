import { succeeds } from '@/core/succeeds'

export const JUMP_MAX_PAGES = 25

/** "left": nobody waits for the answer any more. */
export type JumpOutcome = 'found' | 'notFound' | 'left'

interface FindInput {
  has: () => boolean
  /** Older messages may exist. */
  hasMore: () => boolean
  /** Loads one page of them; may fail. */
  loadMore: () => Promise<void>
  still?: () => boolean
  maxPages?: number
}

/** Loads older messages, page by page, until one of them is there. */
export async function findLoading(input: FindInput): Promise<JumpOutcome> {
  const { has, hasMore, loadMore, still = () => true, maxPages = JUMP_MAX_PAGES } = input
  if (!still()) return 'left'
  for (let page = 0; page < maxPages && !has() && hasMore(); page += 1) {
    const isLoaded = await succeeds(loadMore())
    if (!still()) return 'left'
    if (!isLoaded) break
  }
  return has() ? 'found' : 'notFound'
}
