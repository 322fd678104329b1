import type { PageChoice } from '@/core/service/apiChats'
import { isPassing, isShutOut, RETRY_MS } from '@/core/service/apiError'
import { sessionGuard } from '@/core/session/sessionGuard'
import {
  dropCleared,
  hasOlderAfterLatest,
  joinLatestPage,
  mergeMessages,
  newestId,
  oldestId,
} from '@/messaging/messages/messageListRules'
import { withEntry, withoutEntry } from '@/messaging/messages/recordById'
import type { Message } from '@/messaging/messages/records'
import { ignore, rowOf, type ChatCore } from './chatCore'
import type { ChatList } from './chatList'
import { readPage } from './chatRecords'
import type { ChatSending } from './chatSending'
import type { ChatActions } from './chatState'

const PAGE = 50
const CATCH_UP_PAGE = 100
const CATCH_UP_PAGES = 4

interface Reply {
  fetched: Message[]
  page: Message[]
}

/** Loading what was said, catching up with what was missed, and telling what was read. */
export function createHistory(core: ChatCore, sending: ChatSending, chats: ChatList) {
  const { env, get, set, openCounts, progressOf } = core
  let focusSeq = 0
  /** Counts the connections: a page asked for before one may lack what came until then. */
  let connection = 0

  const listOf = (id: number): Message[] => get().messages[id] ?? []

  function readActive(): void {
    const { activeConversationId: id, conversations, user } = get()
    if (id === null || !core.isReading(id)) return
    const row = rowOf(conversations, id)
    const wasMarked = row?.manualUnread ?? false
    core.markRead(id)
    // A mark made by hand may stand where only the user has written.
    const newest = listOf(id).findLast(
      (message) => message.id > 0 && !message.tempId && (wasMarked || message.senderId !== user?.id),
    )
    if (!newest || (newest.id <= progressOf(id).seenUpTo && !wasMarked)) return
    if (wasMarked || row?.unreadCount) core.outbox.markRead(id, newest.id)
    core.tellSeen(id, newest.id)
  }

  /** A page of the history, whole and as the user may see it; null when nobody waits for it any more. */
  async function askForPage(id: number, query: PageChoice): Promise<Reply | null> {
    const asking = env.api.messagesPage(id, query).then((reply) => {
      const told = readPage(reply, id)
      core.ownChanges.forgetArrived(told)
      return told
    })
    const fetched = await core.upToDate(id, asking)
    if (get().gone[id]) return null
    const page = dropCleared(fetched, get().cleared[id])
    return { fetched, page: page.map((message) => core.ownChanges.asLeft(core.asSeen(message))) }
  }

  /** The same for what is new. It counts as read once somebody sees it, not when it is asked for. */
  async function fetchPage(id: number, query: PageChoice): Promise<Reply | null> {
    const reply = await askForPage(id, { ...query, peek: true })
    if (reply) sending.forgetArrived(reply.page)
    return reply
  }

  /** Shows the list with what still waits in the outbox, and sends that: nobody else may have. */
  function showWithOutbox(id: number, list: Message[], hasOlder: boolean): void {
    const { bubbles, entries } = sending.missingBubbles(id, list)
    set({
      messages: core.messagesWith(id, bubbles.length > 0 ? [...list, ...bubbles] : list),
      hasOlder: withEntry(get().hasOlder, id, hasOlder),
    })
    entries.forEach(sending.sendFromOutbox)
  }

  /** Up to `newest` nothing is missing, unless a connection began while that was being asked. */
  function caughtUp(id: number, newest: number, askedIn: number): void {
    progressOf(id).catchUpFrom = askedIn === connection ? null : newest
  }

  async function fetchLatest(id: number): Promise<void> {
    const askedIn = connection
    const reply = await fetchPage(id, { limit: PAGE })
    if (!reply) return
    const progress = progressOf(id)
    const held = listOf(id)
    const from = oldestId(held)
    // Of a list that only events have made nothing is sure behind its first message.
    const wholeUpTo = progress.isLoaded ? (progress.catchUpFrom ?? undefined) : from
    const { list, gap } = joinLatestPage(held, reply.page, PAGE, wholeUpTo)
    const reachesBack = from > 0 && from <= oldestId(reply.page)
    const hadOlder = reachesBack ? get().hasOlder[id] : undefined
    showWithOutbox(id, list, hasOlderAfterLatest(reply.page.length, PAGE, gap, hadOlder))
    progress.isLoaded = true
    caughtUp(id, newestId(reply.fetched), askedIn)
  }

  async function syncConversation(id: number): Promise<void> {
    const progress = progressOf(id)
    let after = progress.catchUpFrom ?? newestId(get().messages[id])
    if (!progress.isLoaded || after === 0) return fetchLatest(id)

    for (let pages = 0; pages < CATCH_UP_PAGES; pages++) {
      const reply = await fetchPage(id, { limit: CATCH_UP_PAGE, after })
      if (!reply) return
      after = Math.max(after, newestId(reply.fetched))
      if (reply.page.length > 0) {
        set({ messages: core.messagesWith(id, mergeMessages(listOf(id), reply.page)) })
      }
      if (reply.fetched.length < CATCH_UP_PAGE) {
        // Edits, deletions, reactions and read marks were missed as well.
        progress.catchUpFrom = after
        return fetchLatest(id)
      }
    }
    await jumpToLatest(id)
  }

  /** Too much was missed to load it all; what lies between comes with `loadOlder`. */
  async function jumpToLatest(id: number): Promise<void> {
    const askedIn = connection
    const reply = await fetchPage(id, { limit: PAGE })
    if (!reply) return
    const list = mergeMessages(listOf(id), reply.page, { dropBelow: oldestId(reply.page) })
    showWithOutbox(id, list, reply.page.length >= PAGE)
    caughtUp(id, newestId(reply.fetched), askedIn)
  }

  function loadHistory(id: number, load: (id: number) => Promise<void>): Promise<void> {
    const progress = progressOf(id)
    if (progress.loading) return progress.loading
    const loading = loadAndRead(id, load).finally(() => {
      // The same user signing in again may have begun another.
      if (progress.loading === loading) progress.loading = null
    })
    progress.loading = loading
    return loading
  }

  async function loadAndRead(id: number, load: (id: number) => Promise<void>): Promise<void> {
    const isCurrent = sessionGuard()
    try {
      await load(id)
      readActive()
    } catch (error) {
      if (isPassing(error)) env.after(RETRY_MS, () => isCurrent() && retryLoad(id))
      throw error
    }
  }

  function retryLoad(id: number): void {
    if (openCounts.has(id) && get().socketConnected) loadMissing(id).catch(ignore)
  }

  async function loadMissing(id: number): Promise<void> {
    await progressOf(id).loading
    if (!core.isWhole(id)) await loadHistory(id, progressOf(id).isLoaded ? syncConversation : fetchLatest)
  }

  const openConversation: ChatActions['openConversation'] = async (id) => {
    openCounts.set(id, (openCounts.get(id) ?? 0) + 1)
    if (get().gone[id]) startAnew(id)
    env.emit('conversation:join', { conversationId: id })
    await loadMissing(id)
  }

  const loadAhead: ChatActions['loadAhead'] = (id) => {
    if (!get().gone[id]) loadMissing(id).catch(ignore)
  }

  /** Opened again after it was dropped: nothing of before counts. */
  function startAnew(id: number): void {
    const { gone, conversations } = get()
    set({ ...core.forgetConversation(id), gone: withoutEntry(gone, id) })
    const mark = rowOf(conversations, id)?.clearedId
    if (mark) chats.applyCleared(id, mark, true)
  }

  const closeConversation: ChatActions['closeConversation'] = (id) => {
    const count = (openCounts.get(id) ?? 0) - 1
    if (count > 0) openCounts.set(id, count)
    else openCounts.delete(id)
  }

  const focusConversation: ChatActions['focusConversation'] = (id) => {
    const seq = ++focusSeq
    set({ activeConversationId: id })
    readActive()
    return () => {
      if (seq === focusSeq && get().activeConversationId === id) set({ activeConversationId: null })
    }
  }

  const loadOlder: ChatActions['loadOlder'] = async (id) => {
    const isCurrent = sessionGuard()
    // The list may not stay as it is: a page before it would be of no use then.
    await progressOf(id).loading?.catch(ignore)
    if (!isCurrent()) return
    const { loadingOlder, hasOlder } = get()
    const before = oldestId(get().messages[id])
    if (loadingOlder[id] || hasOlder[id] === false || before === 0) return
    const setLoading = (loading: boolean) => set({ loadingOlder: withEntry(get().loadingOlder, id, loading) })

    setLoading(true)
    try {
      const reply = await askForPage(id, { limit: PAGE, before })
      const list = listOf(id)
      // The list may have jumped or been cleared meanwhile; an older page would leave a hole in it.
      if (!reply || oldestId(list) !== before) return
      const { page, fetched } = reply
      set({
        messages: core.messagesWith(id, mergeMessages(list, page)),
        hasOlder: withEntry(get().hasOlder, id, page.length === fetched.length && page.length >= PAGE),
      })
    } finally {
      if (isCurrent()) setLoading(false)
    }
  }

  async function syncAfterConnect(): Promise<void> {
    const isCurrent = sessionGuard()
    connection += 1
    // What was told on the last connection, or without one, may not have come.
    for (const progress of core.progress.values()) progress.seenUpTo = 0
    for (const { conversationId, readUpTo } of core.outbox.readMarks())
      core.tellSeen(conversationId, readUpTo)
    for (const [id, list] of Object.entries(get().messages)) {
      progressOf(Number(id)).catchUpFrom ??= newestId(list)
    }
    const rows = get().conversations
    // Also at the first connect: messages may have come between an earlier list and this connection.
    const listed = get().fetchConversations().catch(ignore)
    for (const id of [...openCounts.keys()]) {
      // A load that began before the connection does not replace the catch-up.
      await progressOf(id).loading?.catch(ignore)
      if (!isCurrent()) return
      const failure = await loadMissing(id).catch((error: unknown) => error)
      if (!isShutOut(failure)) continue
      await listed
      // Left, deleted or taken away, and nobody could tell.
      if (isCurrent() && !rowOf(get().conversations, id))
        chats.dropConversation(id, 'removed', rowOf(rows, id))
    }
    await listed
    if (isCurrent()) readActive()
  }

  return {
    actions: { openConversation, loadAhead, closeConversation, focusConversation, loadOlder },
    readActive,
    syncAfterConnect,

    /** For the same user signing in again: what was being loaded is void, what is open is still wanted. */
    resume(): void {
      for (const progress of core.progress.values()) progress.loading = null
      for (const id of openCounts.keys()) loadMissing(id).catch(ignore)
    },
  }
}
