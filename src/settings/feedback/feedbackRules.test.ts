import { expect, it } from 'vitest'
import type { Feedback } from '@/core/protocol'
import { feedbackStatus, mergeFeedback, readFeedbackItems, reportClient, reportLength } from './feedbackRules'

it.each([
  ['3.1.0', 57, 'android 3.1.0 (57)'],
  ['3.1.0', null, 'android 3.1.0'],
  ['3.1.0', ' ', 'android 3.1.0'],
  [null, 57, 'android'],
  ['9'.repeat(200), 1, `android ${'9'.repeat(112)}`],
])('version %s, build %s is "%s"', (version, build, client) => {
  expect(reportClient(version, build)).toBe(client)
})

it('counts characters, not what they take to store', () => {
  expect(reportLength(' 😀😀\n')).toBe(2)
})

const item = (id: number, fields: Partial<Feedback> = {}): Feedback => ({
  id,
  kind: 'bug',
  text: `Report ${id}`,
  createdAt: '2026-01-02 12:00:00',
  status: 'done',
  decision: null,
  reply: null,
  ...fields,
})

it.each([
  [{ status: 'new', decision: 'accepted' }, 'waiting'],
  [{ kind: 'idea', decision: 'accepted' }, 'accepted'],
  [{ decision: 'accepted' }, 'confirmed'],
  [{ kind: 'idea', decision: 'declined' }, 'declined'],
  [{ decision: 'declined' }, 'notConfirmed'],
  [{}, 'reviewed'],
] as const)('%j is %s', (fields, status) => {
  expect(feedbackStatus(item(1, fields))).toBe(status)
})

it('joins pages newest first, and keeps what is shown', () => {
  const page = readFeedbackItems([item(2, { text: 'again' }), null, item(1), { ...item(0), id: undefined }])
  const merged = mergeFeedback([item(3), item(2)], page)
  expect(merged.map(({ id, text }) => [id, text])).toEqual([
    [3, 'Report 3'],
    [2, 'Report 2'],
    [1, 'Report 1'],
  ])
})

it.each([[{ id: 4, text: null, kind: 'new kind' }], [{ id: '4' }]])('reads what can be read of %j', (odd) => {
  expect(readFeedbackItems([odd])).toEqual([item(4, { text: '', createdAt: '', status: 'new' })])
  expect(readFeedbackItems(odd)).toEqual([])
})
