import type { ClientToServerEvents } from '@/core/protocol'
import { recordOrNull } from '@/core/unknownValues'
import { getSocket } from './socket'

const ANSWER_MS = 6000

type Events = ClientToServerEvents

/** What the service answers to an event; never for one without an answer. */
type AnswerTo<Event extends keyof Events> =
  Parameters<Events[Event]> extends [unknown, (answer: infer Answer) => void] ? Answer : never

/** The app's own words for an answer that is missing: nothing was sent, or nothing came back in time. */
interface NoAnswer {
  error: 'offline' | 'timeout'
}

/** Asks over the socket. Never fails; an answer that is no record reads as an empty one. */
export async function askService<Event extends keyof Events>(
  event: Event,
  payload: Parameters<Events[Event]>[0],
  withinMs = ANSWER_MS,
): Promise<Partial<AnswerTo<Event>> | NoAnswer> {
  const socket = getSocket()
  // One that is not connected would keep the request for later.
  if (!socket?.connected) return { error: 'offline' }
  try {
    const asking = socket.timeout(withinMs) as { emitWithAck: (...args: unknown[]) => Promise<unknown> }
    return recordOrNull<Partial<AnswerTo<Event>>>(await asking.emitWithAck(event, payload)) ?? {}
  } catch {
    return { error: 'timeout' }
  }
}
