/*
 * Builds the list of tracks to play from a chat's messages and works out where a step in it leads.
 * Tracks are found by key and not by a stored index, so a position survives a list that grows or
 * is replaced. The functions keep no state and leave the arrays they get unchanged.
 */
import type { Message } from '@/messaging/messages/records'
import { type AudioKind, type ToAddress, type Track, trackFromMessage } from './trackRules'

/** After this, stepping back restarts the track. */
export const RESTART_AFTER_SEC = 3

/** The tracks of one kind in a chat, oldest first. */
export function buildQueue(
  messages: readonly Message[],
  origin: string,
  kind: AudioKind,
  toAddress: ToAddress,
): Track[] {
  const queue = new Map<string, Track>()
  for (const message of messages) {
    const track = trackFromMessage(message, toAddress, origin)
    // The first message with a key wins, and a Map keeps the order of insertion, so the queue has
    // the order of the messages.
    if (track?.kind === kind && !queue.has(track.key)) queue.set(track.key, track)
  }
  return [...queue.values()]
}

const indexOf = (queue: readonly Track[], key: string) => queue.findIndex((track) => track.key === key)

/** Follows the chat for as long as the current track is among its loaded messages. */
export function refreshQueue(stored: readonly Track[], fresh: readonly Track[] | null, key: string): Track[] {
  return fresh && indexOf(fresh, key) >= 0 ? [...fresh] : [...stored]
}

export function stepIndex(queue: readonly Track[], key: string, step: 1 | -1): number {
  const index = indexOf(queue, key)
  const next = index + step
  // Without the check of `index`, an unknown key would give -1 + 1 = 0 and start the first track.
  return index >= 0 && next >= 0 && next < queue.length ? next : -1
}

type PrevAction = { kind: 'restart' } | { kind: 'track'; index: number }

export function prevAction(queue: readonly Track[], key: string, position: number): PrevAction {
  const index = position > RESTART_AFTER_SEC ? -1 : stepIndex(queue, key, -1)
  return index < 0 ? { kind: 'restart' } : { kind: 'track', index }
}

export function afterEnded(queue: readonly Track[], key: string): Track | null {
  // At the end the index is -1, which reads as undefined and becomes null.
  return queue[stepIndex(queue, key, 1)] ?? null
}

export function queuePosition(queue: readonly Track[], key: string): { index: number; total: number } | null {
  const index = indexOf(queue, key)
  return index < 0 ? null : { index: index + 1, total: queue.length }
}
