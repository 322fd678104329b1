import { expect, it, vi } from 'vitest'
import { files } from '@/platform/storage/files'

it('is due at the start of an app that died with a page open, though nobody is signed in', async () => {
  files.write('tavik-page.json', '{}')
  const { pageSwept, usePageSweep } = await import('./pageSweep')
  await vi.waitFor(() => expect(usePageSweep.getState().isDue).toBe(true))
  pageSwept()
  expect(usePageSweep.getState().isDue).toBe(false)
  expect(files.read('tavik-page.json')).toBeNull()
})
