import type { ServerToClientEvents } from '@/core/protocol'

export type EventPayload<Event extends keyof ServerToClientEvents> = Parameters<
  ServerToClientEvents[Event]
>[0]
