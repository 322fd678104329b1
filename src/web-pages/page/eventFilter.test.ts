import { expect, test } from 'vitest'
import { createEventFilter } from './eventFilter'

const filter = createEventFilter({ prefixes: ['game:'], events: ['user:status'] })

test.each([
  ['2', true],
  ['40{"sid":"x"}', true],
  ['42["game:state",{}]', true],
  ['42["user:status",{"userId":1}]', true],
  ['42["user:statusSelf",{}]', false],
  ['42["message:new",{"content":"hidden"}]', false],
  ['42/pages,17["message:new",{}]', false],
  ['4317[{"ok":true}]', true],
  ['42[not an event', true],
])('a frame %s reaches the page: %s', (packet, passes) => {
  expect(filter.passesText(packet, { skip: 0 })).toBe(passes)
})

test('the attachments of a dropped event go with it, and no more', () => {
  const state = { skip: 0 }
  expect(filter.passesText('452-["voice:frame",{"_placeholder":true,"num":0}]', state)).toBe(false)
  expect([1, 2, 3].map(() => filter.passesBinary(state))).toEqual([false, false, true])
})

test('a polled answer loses what is not for the page, and is never empty', () => {
  const payload = ['42["message:new",{}]', '451-["a",{}]', 'bAAEC', '42["game:state",{}]'].join('\x1e')
  expect(filter.filterPayload({ skip: 0 }, payload)).toBe('42["game:state",{}]')
  expect(filter.filterPayload({ skip: 0 }, '42["message:new",{}]')).toBe('6')
})
