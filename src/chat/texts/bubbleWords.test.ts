import { expect, test } from 'vitest'
import type { Message } from '@/messaging/messages/records'
import { aMessage } from '@/messaging/testRecords'
import { bubbleWords } from './bubbleWords'

const createdAt = '2026-03-01T10:00:00Z'
const picture: Partial<Message> = { type: 'image', albumId: 'trip', fileUrl: '/a.png', fileName: 'a.png' }

test.each<[words: string, message: Partial<Message>]>([
  ['امید، سلام، ۱۰:۰۰', { content: 'سلام' }],
  ['امید، 🖼 عکس، کنار دریا، ۱۰:۰۰', { ...picture, content: 'کنار دریا' }],
  ['امید، این پیام حذف شد، ۱۰:۰۰', { ...picture, content: 'کنار دریا', isDeleted: true, isEdited: true }],
  ['امید، 📎 notes.txt، ۱۰:۰۰', { type: 'file', fileName: 'notes.txt', content: 'notes.txt' }],
  ['امید، 🎵 Rain، ۱۰:۰۰', { content: '🎵', meta: { bot: { kind: 'played', track: { title: 'Rain' } } } }],
])('reads out "%s"', (words, fields) => {
  expect(bubbleWords({ message: aMessage({ id: 1, createdAt, ...fields }) }, 'امید', null)).toBe(words)
})

test('an album says the words under it, whichever picture brought them', () => {
  const album = ['', 'کنار دریا'].map((content, id) =>
    aMessage({ id: id + 1, createdAt, ...picture, content }),
  )
  const message = album[0] as Message
  expect(bubbleWords({ message, album }, 'امید', 'seen')).toBe('شما، 🖼 عکس، کنار دریا، ۱۰:۰۰، خوانده شد')
})
