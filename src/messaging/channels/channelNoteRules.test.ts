import { describe, expect, it } from 'vitest'
import type { Message } from '@/messaging/messages/records'
import { addNote, applyChannelEdit, dropNote, readNote, type EphemeralNote } from './channelNoteRules'

const message = { id: 1, content: 'old', isEdited: false, meta: { embeds: [] } } as unknown as Message

describe('applyChannelEdit', () => {
  it('marks what a person edited and keeps what the edit does not name', () => {
    const edited = applyChannelEdit(message, { content: 'new' })
    expect(edited).toMatchObject({ content: 'new', isEdited: true, meta: message.meta })
    expect(applyChannelEdit(message, { content: 'new', meta: null }).meta).toBeNull()
    expect(applyChannelEdit(message, {}).content).toBe('')
  })

  it('lets a bot replace its card unmarked', () => {
    expect(applyChannelEdit(message, { content: 'new', bot: true })).toMatchObject({
      content: 'new',
      isEdited: false,
      meta: null,
    })
  })
})

describe('notes', () => {
  const note = (id: string) => readNote({ id, channelId: 1, senderName: 'Bot' }) as EphemeralNote

  it('reads a channel id given as text and makes missing ids', () => {
    expect(readNote({ channelId: '12' })?.channelId).toBe(12)
    expect(readNote({ channelId: 1 })?.id).not.toBe(readNote({ channelId: 1 })?.id)
    for (const bad of [null, 'x', {}, { channelId: 0 }, { channelId: -1 }, { channelId: 1.5 }]) {
      expect(readNote(bad)).toBeNull()
    }
  })

  it('keeps the newest eight and replaces a note in its place', () => {
    const eight = [1, 2, 3, 4, 5, 6, 7, 8].reduce<EphemeralNote[]>((all, n) => addNote(all, note(`${n}`)), [])
    const answered = { ...note('3'), content: 'done' }
    expect(addNote(eight, answered)[2]).toBe(answered)
    expect(addNote(eight, answered)).toHaveLength(8)
    expect(addNote(eight, note('9')).map(({ id }) => id)).toEqual(['2', '3', '4', '5', '6', '7', '8', '9'])
    expect(dropNote(eight, '1')).toHaveLength(7)
  })
})
