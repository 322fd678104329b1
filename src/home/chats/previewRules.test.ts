import { afterEach, beforeEach, expect, test } from 'vitest'
import { useLangStore } from '@/i18n/langState'
import type { Conversation } from '@/messaging/messages/records'
import { aConversation } from '@/messaging/testRecords'
import { preview, previewDirection } from './previewRules'

beforeEach(() => useLangStore.setState({ lang: 'en' }))
afterEach(() => useLangStore.setState({ lang: 'fa' }))

const last = (lastMessage: string | null, more: Partial<Conversation> = {}) =>
  preview(aConversation({ id: 1, lastMessage, lastMessageType: 'text', ...more }))

test.each([
  ['\u{1f389} Happy birthday', 'Happy birthday'],
  ['\u2764\ufe0f \u{1f525} both', 'both'],
  ['hi \u{1f44b} there', 'hi \u{1f44b} there'],
  // A tone, a family, a heart on fire, the flag of England: nothing of them is left over.
  ['\u{1f44d}\u{1f3fd} deal', 'deal'],
  ['\u{1f468}\u200d\u{1f469}\u200d\u{1f467} us', 'us'],
  ['\u2764\ufe0f\u200d\u{1f525} wow', 'wow'],
  ['\u{1f3f4}\u{e0067}\u{e0062}\u{e0065}\u{e006e}\u{e0067}\u{e007f} goal', 'goal'],
  // Nothing but emoji is a message of its own.
  ['\u{1f44d}\u{1f3fd}', '\u{1f44d}\u{1f3fd}'],
  [' \u{1f602}\u{1f602} ', '\u{1f602}\u{1f602}'],
  ['well <:wave:12> then\nbye', 'well :wave: then bye'],
])('%j reads %j', (written, shown) => {
  expect(last(written)).toEqual({ text: shown, icon: undefined })
})

test.each([
  [
    'Join: https://tavik.example/meet/abc-DEFG-hij\nat nine',
    'video',
    'Join: https://tavik.example/meet/abc-DEFG-hij',
  ],
  ['Play https://tavik.example/games/AB12CD\nnow', 'gamepad', 'Play https://tavik.example/games/AB12CD'],
  ['/games/ab12cd', undefined, '/games/ab12cd'],
])('a link to a room: %j', (written, icon, text) => {
  expect(last(written)).toEqual({ text, icon })
})

test.each([
  ['image', 'a caption', { text: 'Photo', icon: 'image' }],
  ['voice', 'voice-1.m4a', { text: 'Voice message' }],
  [
    'system',
    '{"event":"call_missed","callType":"video"}',
    { text: 'Missed video call', icon: 'phone-missed' },
  ],
  ['system', '{"event":"?"}', { text: 'Call activity', icon: undefined }],
] as const)('a last message of type %s', (lastMessageType, content, expected) => {
  expect(last(content, { lastMessageType })).toEqual(expected)
})

test.each([
  [{ type: 'group', memberCount: 3 }, '3 members'],
  [{ isSaved: true }, 'Your personal notes and files'],
  [{}, 'Start a conversation'],
] as const)('a chat without a message: %j', (more, text) => {
  expect(last(null, { lastMessageType: null, ...more }).text).toBe(text)
})

test.each([
  ['@sara نون با تو', 'rtl'],
  ['@sara', 'ltr'],
  ['mail me@home.example بعد', 'ltr'],
])('%j runs %s', (text, direction) => {
  expect(previewDirection(text)).toBe(direction)
})
