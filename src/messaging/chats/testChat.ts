import type { ClientToServerEvents, ServerToClientEvents, User } from '@/core/protocol'
import { ApiError } from '@/core/service/apiError'
import type { AppSocket, SocketHandlers } from '@/core/service/socket'
import { forThisSession } from '@/core/session/sessionGuard'
import { numbersFrom } from '@/core/testChance'
import { nowUtcString } from '@/i18n/format'
import type { Conversation, Message } from '@/messaging/messages/records'
import { aConversation, aMessage, aUser } from '@/messaging/testRecords'
import type { ChatEnv } from './chatCore'
import { shownRow } from './chatRowRules'
import { createChatStore } from './chatStore'
import { createOutbox } from './outbox'

/** Lets everything run that waits for nothing but its turn. */
export const settle = () => new Promise<void>((resolve) => setTimeout(resolve))

function testClock() {
  let now = Date.UTC(2025, 0, 1, 12)
  const timers = new Set<{ at: number; work: () => void }>()
  return {
    now: () => now,
    after(ms: number, work: () => void) {
      const timer = { at: now + ms, work }
      timers.add(timer)
      return () => timers.delete(timer)
    },
    async pass(ms: number) {
      const end = now + ms
      for (;;) {
        const [next] = [...timers].filter((timer) => timer.at <= end).sort((a, b) => a.at - b.at)
        if (!next) break
        timers.delete(next)
        now = next.at
        next.work()
        await settle()
      }
      now = end
    },
  }
}

interface Sent {
  event: keyof ClientToServerEvents
  payload: Record<string, unknown>
  /** Acknowledges a send; an error means that no answer came. */
  answer: (error: Error | null, answer?: unknown) => void
}

/** A chat store with a clock, a socket and a service in the hands of the test. */
export function testChat({ me = aUser({ id: 1 }), rows = [aConversation({ id: 1 })] } = {}) {
  const clock = testClock()
  const sent: Sent[] = []
  const requests: string[] = []
  let handlers: SocketHandlers = {}
  let socket: { connected: boolean; active: boolean } | null = null
  let inFront = true
  const frontListeners = new Set<(active: boolean) => void>()

  const service = {
    rows,
    /** By conversation. */
    messages: {} as Record<number, Message[]>,
    /** Taken by the next requests instead of an answer. */
    failures: [] as ApiError[],
    /** While set, answers wait: they were written when asked for, but are still on their way. */
    holding: null as Promise<void> | null,
    /** Nothing comes over the socket any more. */
    isSilent: false,
  }

  /** The answer is fixed when the request arrives, however late it comes back. */
  function answer<T>(request: string, value: T): Promise<T> {
    requests.push(request)
    const failure = service.failures.shift()
    const late = async () => {
      await service.holding
      if (failure) throw failure
      return structuredClone(value)
    }
    return forThisSession(late())
  }

  const unusedSocket = {
    timeout: (ms: number) => ({
      emit(event: Sent['event'], payload: Sent['payload'], ack: Sent['answer']) {
        const stopWaiting = clock.after(ms, () => ack(new Error('operation has timed out')))
        sent.push({
          event,
          payload,
          answer(error, value) {
            stopWaiting()
            ack(error, value)
          },
        })
      },
    }),
  }

  const env: ChatEnv = {
    now: clock.now,
    random: numbersFrom(1),
    after: clock.after,
    outbox: createOutbox(clock.now, clock.after),
    foreground: {
      isActive: () => inFront,
      listen(listener) {
        frontListeners.add(listener)
        return () => frontListeners.delete(listener)
      },
    },
    api: {
      login: () => answer('login', { token: `token-${me.id}`, user: me }),
      conversations: () => answer('list', service.rows),
      messagesPage(id, { limit = 50, before, after, peek } = {}) {
        if (!service.messages[id] && !service.rows.some((row) => row.id === id))
          service.failures.push(new ApiError('عضو نیستید', 404))
        const all = service.messages[id] ?? []
        const beyond = all.filter((m) => (!before || m.id < before) && (!after || m.id > after))
        const page = after ? beyond.slice(0, limit) : beyond.slice(-limit)
        const edge = before ? ` before ${before}` : after ? ` after ${after}` : ''
        return answer(`page ${id}${edge}${peek ? ' peek' : ''}`, page)
      },
      muteChat: (id, body) =>
        answer(`mute ${id}`, { mutedUntil: 'muted' in body ? null : '2025-01-01 13:00:00' }),
      deleteChat: (id) => answer(`delete ${id}`, undefined),
      leaveChat: (id) => answer(`leave ${id}`, undefined),
      clearChat: (id, forEveryone = false) =>
        answer(`clear ${id}`, { clearedId: service.messages[id]?.at(-1)?.id ?? 0, forEveryone }),
    },
    connectSocket(map) {
      handlers = map
      socket = { ...unusedSocket, connected: false, active: true }
      return socket as unknown as AppSocket
    },
    disconnectSocket() {
      socket = null
    },
    getSocket: () => socket as unknown as AppSocket | null,
    emit(event, ...[payload]) {
      if (!socket?.connected) return false
      sent.push({ event, payload: payload as Sent['payload'], answer() {} })
      return true
    },
    endIfSilent() {
      if (service.isSilent && socket) socket.connected = false
      return service.isSilent
    },
  }

  const store = createChatStore(env)

  return {
    store,
    clock,
    service,
    sent,
    requests,
    me,
    chat: () => store.getState(),
    /** As the list shows it. */
    row(id: number): Conversation | undefined {
      const row = store.getState().conversations.find((other) => other.id === id)
      return row && shownRow(row)
    },
    list: (id: number): Message[] => store.getState().messages[id] ?? [],
    sends: () => sent.filter(({ event }) => event === 'message:send'),
    seen: () => sent.filter(({ event }) => event === 'message:seen').map(({ payload }) => payload.messageId),

    async signIn(user: User = me) {
      await this.finish(store.getState().completeSignIn({ token: `token-${user.id}`, user }))
    },
    /** Lets time pass until the step is over. */
    async finish<T>(step: Promise<T>): Promise<T> {
      let isOver = false
      const end = () => (isOver = true)
      step.then(end, end)
      while (!isOver) {
        await clock.pass(10)
        await settle()
      }
      return step
    },
    async connect() {
      if (socket) socket.connected = true
      handlers.connect?.()
      await settle()
    },
    async disconnect() {
      if (socket) socket.connected = false
      handlers.disconnect?.('transport close')
      await settle()
    },
    async event<Event extends keyof ServerToClientEvents>(
      name: Event,
      ...payload: Parameters<ServerToClientEvents[Event]>
    ) {
      const handler = handlers[name] as ((...args: unknown[]) => void) | undefined
      handler?.(...payload)
      await settle()
    },
    bringToFront(active: boolean) {
      inFront = active
      for (const listener of frontListeners) listener(active)
    },
    /** Keeps answers on their way until the returned step lets them come. */
    holdAnswers() {
      let release = () => {}
      const holding = new Promise<void>((resolve) => {
        release = resolve
      })
      service.holding = holding
      return async () => {
        if (service.holding === holding) service.holding = null
        release()
        await settle()
      }
    },
    /** What the service stores for a send. */
    stored: ({ payload }: Sent, id: number): Message =>
      aMessage({
        id,
        conversationId: Number(payload.conversationId),
        clientId: String(payload.clientId),
        content: String(payload.content),
        senderId: me.id,
        createdAt: nowUtcString(clock.now()),
      }),
  }
}

export const outage = () => new ApiError('HTTP 502', 502)
