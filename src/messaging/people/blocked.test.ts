import { beforeEach, expect, it, vi } from 'vitest'
import type { BlockedPerson } from '@/core/protocol'
import { api } from '@/core/service/api'
import { networkError } from '@/core/service/apiError'
import { newSession } from '@/core/session/sessionGuard'
import { later } from '@/messaging/testService'
import { blockUser, loadBlocked, resetBlocked, unblockUser, useBlocked } from './blocked'

const person = (id: number): BlockedPerson => ({
  id,
  username: `u${id}`,
  displayName: `U ${id}`,
  avatar: null,
})
const listed = () => useBlocked.getState().list.map(({ id }) => id)

beforeEach(() => {
  vi.restoreAllMocks()
  newSession()
  resetBlocked()
})

it('undoes a refused change alone', async () => {
  const first = later<void>()
  vi.spyOn(api, 'block').mockReturnValueOnce(first.answer).mockResolvedValue()
  const refused = blockUser({ id: 1, username: 'ali' })
  await blockUser(person(2))
  expect(listed()).toEqual([1, 2])
  first.reject(new Error('no'))
  await expect(refused).rejects.toThrow('no')
  expect(listed()).toEqual([2])

  await blockUser(person(3))
  vi.spyOn(api, 'unblock').mockRejectedValue(new Error('no'))
  await expect(unblockUser(2)).rejects.toThrow('no')
  expect(listed()).toEqual([2, 3])
})

it('undoes nothing in the list of the next account', async () => {
  const unblocking = later<void>()
  vi.spyOn(api, 'unblock').mockReturnValue(unblocking.answer)
  vi.spyOn(api, 'blockedList').mockResolvedValue([person(1)])
  await loadBlocked()
  const refused = unblockUser(1)
  newSession()
  resetBlocked()
  unblocking.reject(new Error('no'))
  await expect(refused).rejects.toThrow()
  expect(listed()).toEqual([])
})

it('shares one load, drops it with its account, and keeps a block made meanwhile', async () => {
  const old = later<BlockedPerson[]>()
  const ask = vi.spyOn(api, 'blockedList').mockReturnValueOnce(old.answer)
  const loads = [loadBlocked(), loadBlocked(true)]
  expect(ask).toHaveBeenCalledTimes(1)
  newSession()
  resetBlocked()
  old.resolve([person(9)])
  expect(await Promise.all(loads)).toEqual([false, false])
  expect(useBlocked.getState()).toEqual({ list: [], loaded: false })

  const stale = later<BlockedPerson[]>()
  ask.mockReturnValueOnce(stale.answer).mockResolvedValueOnce([person(1), person(2)])
  vi.spyOn(api, 'block').mockResolvedValue()
  const load = loadBlocked()
  await blockUser(person(2))
  stale.resolve([person(1)])
  expect(await load).toBe(true)
  expect(listed()).toEqual([1, 2])
})

it('asks who is blocked when the answers to quick changes were lost', async () => {
  vi.spyOn(api, 'block').mockRejectedValue(networkError())
  vi.spyOn(api, 'unblock').mockRejectedValue(networkError())
  vi.spyOn(api, 'blockedList').mockResolvedValue([])
  await Promise.allSettled([blockUser(person(1)), unblockUser(1)])
  await vi.waitFor(() => expect(useBlocked.getState()).toEqual({ list: [], loaded: true }))
})
