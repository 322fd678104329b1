import { expect, it } from 'vitest'
import { replyPreviewMessage } from './quoteRules'

it('draws quotes of files by name, and nothing of deleted ones', () => {
  const quote = { id: 4, senderName: 'Sara', type: 'file', content: 'plan.pdf', isDeleted: false } as const
  expect(replyPreviewMessage(quote)).toMatchObject({ id: 4, fileName: 'plan.pdf', type: 'file' })
  expect(replyPreviewMessage({ ...quote, isDeleted: true })).toMatchObject({ fileName: null, content: '' })
  expect(replyPreviewMessage({ ...quote, id: 0 })).toBeNull()
})
