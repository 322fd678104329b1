import { newsOver } from '@/messaging/newsOver'
import { indexOfMessage } from './messageListRules'
import { withEntry } from './recordById'
import type { Message } from './records'

/** null takes the message out of the list. */
type Change = (message: Message) => Message | null

interface Lists {
  messages: Record<number, Message[]>
}

export type MessageChanges = ReturnType<typeof createMessageChanges>

/**
 * What happens to messages that are there already, by the chat or channel that holds them. It must outlast a
 * page of history that was asked for before it.
 */
export function createMessageChanges(get: () => Lists, set: (patch: Lists) => void) {
  /** Of pages of history, each with the place that it is of. */
  const news = newsOver<{ place: number; list: Message[] }>()

  function note(place: number, change: Change): void {
    news.noted((page) => (page.place === place ? { place, list: changed(page.list, change) } : page))
  }

  const setList = (place: number, list: Message[]) =>
    set({ messages: withEntry(get().messages, place, list) })

  /** Changes whatever messages the change is about. */
  function changeMessages(place: number, change: Change): void {
    note(place, change)
    const list = get().messages[place]
    if (list) setList(place, changed(list, change))
  }

  /** The same for one confirmed message, without a look at the others. */
  function changeMessage(place: number, messageId: number, change: Change): void {
    note(place, (message) => (message.id === messageId ? change(message) : message))
    const list = get().messages[place] ?? []
    const index = indexOfMessage(list, messageId)
    const message = list[index]
    if (!message) return
    const next = change(message)
    if (next !== message) setList(place, next ? list.with(index, next) : list.toSpliced(index, 1))
  }

  /** The page with all that has changed there while it was on its way. */
  async function upToDate(place: number, asking: Promise<Message[]>): Promise<Message[]> {
    const { list } = await news.upToDate(asking.then((list) => ({ place, list })))
    return list
  }

  return { changeMessage, changeMessages, upToDate }
}

/** The very same list when the change is about none of it. */
function changed(list: Message[], change: Change): Message[] {
  const next = list.flatMap((message) => change(message) ?? [])
  return next.length === list.length && next.every((message, i) => message === list[i]) ? list : next
}
