import { keepSame } from '@/core/keepSame'
import { api } from '@/core/service/api'
import { isPassing, RETRY_MS } from '@/core/service/apiError'
import { getSocket } from '@/core/service/socket'
import { sessionGuard } from '@/core/session/sessionGuard'
import { indexOfMessage, mergeMessages, newestId, oldestId } from '@/messaging/messages/messageListRules'
import type { Message } from '@/messaging/messages/records'
import { type LoadJournal, newJournal, type Page, settleLatest } from './channelPageRules'
import type { ChannelReading } from './channelReading'
import { readChannelMessage } from './channelRecords'
import type { ChannelsCore } from './channelsCore'
import type { ChannelActions } from './channelsState'

const PAGE = 50
/** With more missed than that, what was held makes room for the latest page. */
const CATCH_UP_PAGES = 4
const ARRIVAL_MS = 1000

export type ChannelHistory = ReturnType<typeof createHistory>

/** Loading what was said in a channel, without holes. */
export function createHistory(core: ChannelsCore, reading: ChannelReading) {
  const { get, set } = core
  const { openTextChannel } = reading
  /** By channel: what happens there while its latest page is on the way. */
  const journals = new Map<number, LoadJournal>()
  /** By channel of which messages may have been missed: up to where those held have no hole. */
  const wholeUpTo = new Map<number, number>()
  /** Counts how often messages stopped coming. */
  let breaks = 0

  /** Messages of the open channel that must come any moment. */
  const announced = new Set<number>()
  let arrivalTimer: ReturnType<typeof setTimeout> | undefined
  let retryTimer: ReturnType<typeof setTimeout> | undefined

  /** A page, and with `upTo` as many before it as it takes to reach that message. */
  async function fetchPage(channelId: number, before?: number, upTo = 0): Promise<Page> {
    let isFull = true
    const read = (message: unknown) => readChannelMessage(message, channelId) ?? []
    const ask = async () => {
      let messages: Message[] = []
      let oldest = before
      for (let pages = 0; pages < CATCH_UP_PAGES; pages += 1) {
        const page = await api.channelMessages(channelId, oldest, PAGE)
        messages = [...page.flatMap(read), ...messages]
        isFull = page.length >= PAGE
        oldest = messages[0]?.id
        if (!isFull || !oldest || !upTo || oldest <= upTo) break
      }
      return messages
    }
    return { messages: await core.upToDate(channelId, ask()), isFull }
  }

  /**
   * Brings the newest messages; a newer load of the same channel overtakes it. Never fails. Whoever has it open
   * keeps what they read: `isOpen` also brings what lies between.
   */
  async function loadLatest(channelId: number, isOpen = false): Promise<void> {
    const isLive = openTextChannel() === channelId && getSocket()?.connected
    const askedAfter = breaks
    const journal = newJournal(wholeUpTo.get(channelId) ?? newestId(get().messages[channelId]))
    journals.set(channelId, journal)
    clearTimeout(retryTimer)
    const upTo = isOpen ? journal.wholeUpTo : 0
    const page = await fetchPage(channelId, undefined, upTo).catch((failure: unknown) => ({ failure }))
    if (journals.get(channelId) !== journal) return
    journals.delete(channelId)
    if ('failure' in page) {
      if (isPassing(page.failure)) retryTimer = setTimeout(() => loadAgain(channelId), RETRY_MS)
      return
    }
    if (isLive && askedAfter === breaks) wholeUpTo.delete(channelId)
    else wholeUpTo.set(channelId, newestId(page.messages))
    const { messages, historyLoaded, hasOlder } = get()
    const held = messages[channelId] ?? []
    const latest = settleLatest(held, page, journal, hasOlder[channelId])
    set({
      messages: { ...messages, [channelId]: keepSame(held, latest.list) },
      historyLoaded: { ...historyLoaded, [channelId]: true },
      hasOlder: { ...hasOlder, [channelId]: latest.hasOlder },
    })
    reading.catchUp(channelId)
  }

  /** Without a connection the next one brings the page. */
  function loadAgain(channelId: number): void {
    if (openTextChannel() === channelId && getSocket()?.connected) void loadLatest(channelId, true)
  }

  const loadOlder: ChannelActions['loadOlder'] = async (channelId) => {
    const { loadingOlder, hasOlder, messages } = get()
    const oldest = oldestId(messages[channelId])
    if (loadingOlder[channelId] || !hasOlder[channelId] || !oldest) return
    const isCurrent = sessionGuard()
    const setLoading = (isLoading: boolean) =>
      set({ loadingOlder: { ...get().loadingOlder, [channelId]: isLoading } })
    setLoading(true)
    try {
      const page = await fetchPage(channelId, oldest)
      // A newer page may have replaced the list: this one would leave a hole before it.
      if (oldestId(get().messages[channelId]) !== oldest) return
      core.setMessages(channelId, (list) => mergeMessages(list, page.messages))
      set({ hasOlder: { ...get().hasOlder, [channelId]: page.isFull } })
    } finally {
      if (isCurrent()) setLoading(false)
    }
  }

  function missingIn(channelId: number): number[] {
    const list = get().messages[channelId] ?? []
    return [...announced].filter((id) => indexOfMessage(list, id) < 0)
  }

  /** From now on messages of the channel are missed; those that were announced and did not come are so already. */
  function loseTouch(channelId: number): void {
    const upTo = Math.min(newestId(get().messages[channelId]), ...missingIn(channelId).map((id) => id - 1))
    if (!wholeUpTo.has(channelId)) wholeUpTo.set(channelId, upTo)
    breaks += 1
    announced.clear()
  }

  function checkArrivals(): void {
    const channelId = openTextChannel()
    if (channelId && get().historyLoaded[channelId] && missingIn(channelId).length) {
      loseTouch(channelId)
      void loadLatest(channelId, true)
    }
    announced.clear()
  }

  return {
    actions: { loadOlder },
    loadLatest,
    loseTouch,
    journalOf: (channelId: number) => journals.get(channelId),

    /**
     * A message comes only to devices that have joined its channel, the news of it to all. One written while
     * this device was joining is in no page and never comes by itself; it would leave a hole.
     */
    expectMessage(channelId: number, messageId: number): void {
      if (openTextChannel() !== channelId) return
      if (!announced.size) arrivalTimer = setTimeout(checkArrivals, ARRIVAL_MS)
      announced.add(messageId)
    },

    /** What is still on the way for these channels is dropped. */
    forgetLoads(channelIds: Iterable<number>): void {
      for (const channelId of channelIds) {
        journals.delete(channelId)
        wholeUpTo.delete(channelId)
      }
    },

    forget(): void {
      journals.clear()
      wholeUpTo.clear()
      clearTimeout(arrivalTimer)
      clearTimeout(retryTimer)
      announced.clear()
    },
  }
}
