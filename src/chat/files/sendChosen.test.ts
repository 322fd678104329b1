import { expect, it, vi } from 'vitest'
import { bringToFront, holdToken } from '@/core/session/accountTokens'
import { sendFile } from './sendChosen'
import { hasUploads } from './uploadsUnderWay'

const cloud = vi.hoisted(() => ({ fail: () => {} }))
vi.mock('@/platform/media/tempCopy', () => ({
  makeCopy: () => new Promise((_, reject) => (cloud.fail = () => reject(new Error('No line')))),
}))

it('shows a chosen file while a cloud has yet to send it, and says when it does not come', async () => {
  holdToken(1, 'secret')
  bringToFront(1)
  const sending = sendFile('chat 1', { uri: 'content://film', name: 'film.mp4' }, null)
  expect(hasUploads()).toBe(true)
  cloud.fail()
  await expect(sending).rejects.toThrow('No line')
  expect(hasUploads()).toBe(false)
})
