import { expect, it, vi } from 'vitest'
import { getLang } from '@/i18n/langState'

vi.mock('@/platform/storage/files', () => ({ files: { read: () => '{"pref":"en"}', write() {} } }))
vi.mock('@/platform/notices/noticeEvents', () => ({ listenToNotices() {} }))
vi.mock('@/platform/notices/pushTask', () => ({ registerPushTask() {} }))
vi.mock('./takeTouch', () => ({ takeTouch() {} }))
vi.mock('./takePush', () => ({ takePush() {} }))

it('tells of a push in the language that the user has chosen, though no screen has been drawn', async () => {
  await import('./background.js')
  expect(getLang()).toBe('en')
})
