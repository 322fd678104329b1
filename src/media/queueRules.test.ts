/*
 * Checks the queue rules on one small queue built from chat messages: which rows enter it, when a
 * newer list replaces it, and where stepping leads at its ends.
 */
import { beforeEach, describe, expect, it } from 'vitest'
import { useLangStore } from '@/i18n/langState'
import type { Message } from '@/messaging/messages/records'
import { aMessage } from '@/messaging/testRecords'
import { afterEnded, buildQueue, prevAction, refreshQueue } from './queueRules'

beforeEach(() => useLangStore.setState({ lang: 'en' }))

describe('a queue', () => {
  const song = (id: number, more: Partial<Message> = {}) =>
    aMessage({ id, type: 'file', fileName: 'a.mp3', fileUrl: `/${id}`, ...more })
  const queueOf = (...rows: Message[]) => buildQueue(rows, 'conv:1', 'music', (path) => `https://x${path}`)
  // Of these seven rows only 1 and the first 3 stay: the second 3 has a key that is already taken,
  // and the others give no music track.
  const queue = queueOf(
    song(1),
    song(2, { fileName: 'a.ogg' }),
    song(3),
    song(3),
    song(-1),
    song(4, { failed: true }),
    song(5, { fileUrl: null }),
  )

  it('holds the playable tracks of one kind once', () => {
    expect(queue.map(({ key, url }) => [key, url])).toEqual([
      ['conv:1#1', 'https://x/1'],
      ['conv:1#3', 'https://x/3'],
    ])
  })

  it('follows the chat while the current track is in it', () => {
    const fresh = queueOf(song(3), song(9))
    expect(refreshQueue(queue, fresh, 'conv:1#3')).toEqual(fresh)
    expect(refreshQueue(queue, fresh, 'conv:1#1')).toEqual(queue)
    expect(refreshQueue(queue, null, 'conv:1#1')).toEqual(queue)
  })

  it('steps back only near the beginning of a track', () => {
    expect(prevAction(queue, 'conv:1#3', 3)).toEqual({ kind: 'track', index: 0 })
    // The limit is strict: at 3 seconds it still steps back, just above it the track restarts.
    expect(prevAction(queue, 'conv:1#3', 3.01)).toEqual({ kind: 'restart' })
    expect(prevAction(queue, 'conv:1#1', 0)).toEqual({ kind: 'restart' })
    expect(afterEnded(queue, 'conv:1#1')?.messageId).toBe(3)
    expect(afterEnded(queue, 'conv:1#3')).toBeNull()
    // An unknown key has index -1, and one step on would be 0, so null shows that the first track
    // is not taken by mistake.
    expect(afterEnded(queue, 'gone')).toBeNull()
  })
})
