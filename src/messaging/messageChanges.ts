import type { ChatState } from './chatState'
import { indexOfMessage, mapChanged } from './messageListRules'
import { withEntry } from './recordById'
import type { Message } from './records'

type Change = (message: Message) => Message

export type MessageChanges = ReturnType<typeof createMessageChanges>

/** What happens to messages that are there already, and must outlast a page that was asked for before it. */
export function createMessageChanges(get: () => ChatState, set: (patch: Partial<ChatState>) => void) {
  /** History pages under way, each with what it may not know of. */
  const pages = new Set<{ conversationId: number; changes: Change[] }>()

  function note(id: number, change: Change): void {
    for (const page of pages) if (page.conversationId === id) page.changes.push(change)
  }

  /** Changes whatever message of the conversation the change is about. */
  function changeMessages(id: number, change: Change): void {
    note(id, change)
    const { messages } = get()
    const list = messages[id]
    if (list) set({ messages: withEntry(messages, id, mapChanged(list, change)) })
  }

  /** The same for one confirmed message, without a look at the others. */
  function changeMessage(id: number, messageId: number, change: Change): void {
    note(id, (message) => (message.id === messageId ? change(message) : message))
    const { messages } = get()
    const list = messages[id] ?? []
    const index = indexOfMessage(list, messageId)
    const message = list[index]
    const next = message && change(message)
    if (next && next !== message) set({ messages: withEntry(messages, id, list.with(index, next)) })
  }

  /** The page with all that has changed in its conversation while it was on its way. */
  async function upToDate(conversationId: number, asking: Promise<Message[]>): Promise<Message[]> {
    const page = { conversationId, changes: [] as Change[] }
    pages.add(page)
    try {
      const messages = await asking
      return messages.map((message) => page.changes.reduce((next, change) => change(next), message))
    } finally {
      pages.delete(page)
    }
  }

  return { changeMessage, changeMessages, upToDate }
}
