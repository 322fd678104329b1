import { describe, expect, it } from 'vitest'
import type { Message } from '@/messaging/messages/records'
import { aMessage } from '@/messaging/testRecords'
import {
  deleteConfirm,
  messageMenuActions,
  selectionActions,
  selectionCopyText,
  toggleInSet,
  type MessageActionFlags,
} from './messageMenuRules'

const mine = { isOwn: true, chat: true, readOnly: false }

describe('the menu of a message', () => {
  const offered = (more: Partial<Message>, where = mine) => {
    const flags = messageMenuActions(aMessage({ id: 1, ...more }), where)
    return (Object.keys(flags) as (keyof MessageActionFlags)[]).filter((flag) => flags[flag]).join(' ')
  }

  it.each([
    ['my text', {}, mine, 'react reply copy forward edit select delete'],
    ['my picture', { type: 'image', fileUrl: '/a' }, mine, 'react reply forward select delete save'],
    ['a text in a channel', {}, { ...mine, chat: false }, 'reply copy select'],
    [
      'a notice of the service',
      {},
      { isOwn: false, chat: true, readOnly: true },
      'react copy forward select',
    ],
    ['a deleted one', { isDeleted: true }, mine, 'select'],
    ['one on its way', { id: -1 }, mine, ''],
    ['a failed one', { failed: true }, mine, ''],
    ['a system line', { type: 'system' }, mine, ''],
  ] as const)('of %s', (_, more, where, flags) => expect(offered(more, where)).toBe(flags))
})

describe('a selection', () => {
  const rows = [aMessage({ id: 1, senderId: 1 }), aMessage({ id: 2 }), aMessage({ id: 3, isDeleted: true })]

  it('deletes only what is mine', () => {
    const { deletable, forwardable } = selectionActions(rows, 1, { chat: true })
    expect(deletable.map(({ id }) => id)).toEqual([1])
    expect(forwardable.map(({ id }) => id)).toEqual([1, 2])
    expect(selectionActions(rows, 1, { chat: false })).toMatchObject({
      copy: true,
      forward: false,
      delete: false,
    })
  })

  it('names the writers when there are several', () => {
    expect(selectionCopyText(rows)).toBe('Sara: text 1\n\nSara: text 2')
    expect(selectionCopyText(rows.slice(1))).toBe('text 2')
  })

  it.each([
    [1, false, true, { many: false, onlyOwnNote: false, clearSelection: true }],
    [1, true, true, { many: true, onlyOwnNote: true, clearSelection: true }],
    [3, false, false, { many: false, onlyOwnNote: false, clearSelection: false }],
  ])('of %i asks before it deletes', (count, someNotOwn, fromSelection, shape) => {
    expect(deleteConfirm({ count, someNotOwn, fromSelection })).toEqual(shape)
  })

  it('is a new set after each change', () => {
    const set = new Set([1])
    expect(toggleInSet(set, 2)).toEqual(new Set([1, 2]))
    expect(toggleInSet(set, 1)).toEqual(new Set())
    expect(set).toEqual(new Set([1]))
  })
})
