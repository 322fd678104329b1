import { keepSame, mapChanged } from '@/core/keepSame'
import type { Mute } from '@/core/protocol'
import { ApiError, isPassing, RETRY_MS } from '@/core/service/apiError'
import { SessionOver, sessionGuard } from '@/core/session/sessionGuard'
import { isolate } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { answerOrder } from '@/messaging/answerOrder'
import { keepAfterClear } from '@/messaging/messages/messageListRules'
import { withEntry, withoutEntry } from '@/messaging/messages/recordById'
import type { GoneReason } from '@/messaging/messages/records'
import { monotonicNow } from '@/platform/device/monotonic'
import { toast } from '@/ui/toast/toast'
import { ignore, rowOf, withRow, type ChatCore } from './chatCore'
import { sortConversations } from './chatOrderRules'
import { readConversations } from './chatRecords'
import { rowAfterClear, scrubClearedRows, withLastSeen, withoutGoneSince } from './chatRowRules'

export type ChatList = ReturnType<typeof createChatList>

/** The chats list as a whole: fetching it, and what takes conversations or their history away. */
export function createChatList(core: ChatCore) {
  const { env, get, set } = core
  const order = answerOrder()
  let inFlight: Promise<void> | null = null
  let rerun: Promise<void> | null = null

  async function fetchConversations(): Promise<void> {
    const startedAt = monotonicNow()
    const isNewest = order()
    const { withNews, end } = core.rowNews.begin()
    try {
      const fetched = readConversations(await env.api.conversations())
      if (!isNewest()) return

      const { gone, cleared, lastSeenAt, conversations } = get()
      const known = withLastSeen(withoutGoneSince(fetched, gone, startedAt), lastSeenAt)
      const sorted = sortConversations(mapChanged(known, core.withUnsent))
      // Also what came while the list was under way may be cleared by now.
      const marks = fetched.map(({ id, clearedId }) => [id, Math.max(clearedId ?? 0, cleared[id] ?? 0)])
      const current = scrubClearedRows(withNews(sorted), Object.fromEntries(marks))
      set({ conversations: keepSame(conversations, current), listLoaded: true })
      for (const { conversationId } of core.outbox.readMarks()) {
        const row = rowOf(fetched, conversationId)
        if (row && !row.unreadCount && !row.manualUnread)
          core.outbox.readIsKnown(conversationId, row.lastMessageId ?? 0)
      }
      for (const row of fetched) if (row.clearedId) applyCleared(row.id, row.clearedId, true)
    } catch (error) {
      if (!(error instanceof ApiError || error instanceof SessionOver)) throw error
      if (isPassing(error) && get().socketConnected) core.requestListRefresh(RETRY_MS)
    } finally {
      end()
    }
  }

  function startFetch(): Promise<void> {
    const fetching = fetchConversations().finally(() => {
      if (inFlight === fetching) inFlight = null
    })
    inFlight = fetching
    return fetching
  }

  /** A list that is at least as new as this call; a burst of calls costs at most two requests. */
  function refetchList(): Promise<void> {
    if (!inFlight) return startFetch()
    rerun ??= fetchAfterRunning()
    return rerun
  }

  async function fetchAfterRunning(): Promise<void> {
    const isCurrent = sessionGuard()
    while (inFlight && isCurrent()) await inFlight.catch(ignore)
    if (!isCurrent()) return
    // Whoever calls from now on may know of something newer than the list that is being asked for.
    rerun = null
    await startFetch()
  }

  /** Hides the history up to `mark`; false when that is nothing new. */
  function applyCleared(id: number, mark: number, fromList = false): boolean {
    const { gone, cleared, messages, hasOlder, conversations, user } = get()
    if (gone[id] || (cleared[id] ?? 0) >= mark) return false

    const list = messages[id]
    const kept = list ? keepAfterClear(list, mark, core.outbox.tempIds()) : []
    const progress = core.progressOf(id)
    const { isLoaded, catchUpFrom } = progress
    if (catchUpFrom !== null) progress.catchUpFrom = Math.max(catchUpFrom, mark)

    set({
      cleared: withEntry(cleared, id, mark),
      messages: list ? core.messagesWith(id, kept) : messages,
      ...(!isLoaded && { hasOlder: withoutEntry(hasOlder, id) }),
      ...(isLoaded && !fromList && { hasOlder: withEntry(hasOlder, id, false) }),
      ...(!fromList && {
        conversations: withRow(conversations, id, (row) =>
          rowAfterClear(row, kept, user?.id, core.isReading(id)),
        ),
      }),
    })
    if (!fromList) core.requestListRefresh()
    return true
  }

  function applyChatMute(id: number, mutedUntil: Mute): void {
    set({
      conversations: core.changedRow(id, (row) =>
        row.mutedUntil === mutedUntil ? row : { ...row, mutedUntil },
      ),
    })
  }

  /** The conversation leaves the list, with everything that is held of it. */
  function dropConversation(id: number, reason: GoneReason, row = rowOf(get().conversations, id)): void {
    const state = get()
    const isOpen = core.openCounts.has(id)
    core.outbox.drop(({ conversationId }) => conversationId === id)
    set({
      ...core.forgetConversation(id),
      conversations: row ? state.conversations.filter((other) => other !== row) : state.conversations,
      gone: withEntry(state.gone, id, { reason, at: monotonicNow() }),
      ...(state.activeConversationId === id && { activeConversationId: null }),
    })

    if (reason === 'banned' && row?.name) toast(t('group.youWereBanned', { name: isolate(row.name) }), '⛔')
    else if (isOpen && reason !== 'left') {
      toast(t(row?.type === 'private' ? 'chat.dmUnavailable' : 'group.unavailable'))
    }
  }

  return {
    fetchConversations,
    refetchList,
    applyCleared,
    applyChatMute,
    dropConversation,
    forget(): void {
      core.cancelListRefresh()
      inFlight = null
      rerun = null
    },
  }
}
