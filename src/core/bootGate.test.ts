import { beforeEach, expect, it, vi } from 'vitest'

beforeEach(() => {
  vi.resetModules()
  vi.useFakeTimers()
})

it('runs deferred work once and in order, though some of it fails', async () => {
  const { afterBoot, markBootDone } = await import('./bootGate')
  const ran: string[] = []
  afterBoot(() => ran.push('first'))
  afterBoot(() => {
    throw new Error('bad work')
  })
  afterBoot(() => ran.push('last'))
  expect(ran).toEqual([])
  markBootDone()
  markBootDone()
  vi.runAllTimers()
  expect(ran).toEqual(['first', 'last'])
  afterBoot(() => ran.push('late'))
  expect(ran).toEqual(['first', 'last', 'late'])
})

it('waits no longer than 15 s for a splash that never reports', async () => {
  const { afterBoot, markBootDone } = await import('./bootGate')
  const work = vi.fn()
  afterBoot(work)
  vi.advanceTimersByTime(14_999)
  expect(work).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1)
  markBootDone()
  expect(work).toHaveBeenCalledOnce()
})
