import { chanceFrom } from '@/core/testChance'
import type { Message } from '@/messaging/messages/records'
import { aMessage } from './testRecords'

/** Chance, and what the service holds of one chat or channel while a test walks at random. */
export function testTalk(seed: number, place: Partial<Message>) {
  const chance = chanceFrom(seed)
  const stored = Array.from({ length: chance.below(120) }, (_, i) => aMessage({ id: i + 1, ...place }))

  function store(more: Partial<Message> = {}): Message {
    const message = aMessage({ id: (stored.at(-1)?.id ?? 0) + 1, ...place, ...more })
    stored.push(message)
    return message
  }

  return {
    ...chance,
    stored,
    store,
    /** Once for each client id. */
    take: ({ clientId, content }: Pick<Message, 'clientId' | 'content'>): Message =>
      stored.find((message) => message.clientId === clientId) ?? store({ clientId, content, senderId: 1 }),
    /** Somebody else changes one of the latest messages. */
    edit(): Message | undefined {
      const message = chance.oneOf(stored.slice(-10).filter(({ senderId }) => senderId !== 1))
      if (!message) return undefined
      const edited = { ...message, content: `${message.content}!` }
      stored[stored.indexOf(message)] = edited
      return edited
    },
    /** To compare it with what a store shows; changes are caught up with in the latest page alone. */
    asTold: (list: Message[] | undefined = []) =>
      list.map(({ id, content }, place) => (place < list.length - 50 ? id : `${id} ${content}`)),
  }
}
