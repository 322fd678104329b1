import type { Message } from '@/messaging/messages/records'

export interface TallyItem {
  emoji: string
  n: number
  mine: boolean
}

/** The reactions of a message by emoji, in the order in which they first came. */
export function reactionTally(
  message: Pick<Message, 'reactions' | 'reactionCounts'>,
  myId: number | null | undefined,
): TallyItem[] {
  if (message.reactionCounts) {
    return message.reactionCounts.map(({ e, n, me }) => ({ emoji: e, n, mine: me }))
  }
  const tally = new Map<string, TallyItem>()
  for (const reaction of message.reactions ?? []) {
    const emoji: unknown = reaction?.emoji
    if (typeof emoji !== 'string' || !emoji) continue
    const item = tally.get(emoji) ?? { emoji, n: 0, mine: false }
    tally.set(emoji, { emoji, n: item.n + 1, mine: item.mine || reaction.userId === myId })
  }
  return [...tally.values()]
}
