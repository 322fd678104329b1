import { expect, it, vi } from 'vitest'
import { onSound } from '@/platform/sound/soundEvents'
import { pageVoice, voicePage, whenPageReady } from './pageVoice'

const phone = vi.hoisted(() => ({ move: (_isInFront: boolean) => {} }))
vi.mock('@/platform/device/foreground', () => ({
  foreground: {
    isActive: () => true,
    listen(listener: typeof phone.move) {
      phone.move = listener
      return () => {}
    },
  },
}))

/** A page that carries out each order at once. */
function loadPage(): string[] {
  const names: string[] = []
  const order = (json: string) => {
    const { id, name } = JSON.parse(json) as { id?: number; name: string }
    names.push(name)
    if (id) queueMicrotask(() => voicePage.take({ done: id }, order))
  }
  voicePage.take({ ready: true }, order)
  return names
}

it('tells at once that a page has died with the sound of its call, and starts it in the next one', async () => {
  const onError = vi.fn()
  onSound('onError', onError)
  const starting = pageVoice.start(true)
  loadPage()
  await starting
  pageVoice.setMuted(true)
  expect(onError).not.toHaveBeenCalled()
  const asking = pageVoice.setCapture(true)
  voicePage.lose()
  await expect(asking).rejects.toThrow()
  expect(onError).toHaveBeenCalledOnce()
  await pageVoice.stop()
  const again = pageVoice.start(true)
  const orders = loadPage()
  await again
  expect(orders).toEqual(['setMuted', 'start'])
  expect(onError).toHaveBeenCalledOnce()
})

it('waits for its page while the user thinks about a question of the system', async () => {
  vi.useFakeTimers()
  voicePage.lose()
  const failed = vi.fn()
  const starting = whenPageReady().catch(failed)
  phone.move(false)
  await vi.advanceTimersByTimeAsync(30_000)
  phone.move(true)
  await vi.advanceTimersByTimeAsync(9000)
  expect(failed).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(2000)
  await starting
  expect(failed).toHaveBeenCalled()
})
