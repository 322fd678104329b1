import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { api } from '@/core/service/api'
import { connect, later, signIn, signOut, socket, tell } from '@/messaging/testService'
import { pressButton, suggest } from './botCalls'
import { forgetServerBots, loadChannelCommands, loadServerBots, useBots } from './botsStore'

vi.mock('@/core/service/socket', async () => (await import('@/messaging/testService')).socketModule)
vi.mock('@/messaging/chats/chatStore', () => import('@/messaging/testService'))

const bots = (key: string) => ({ bots: [{ key, installed: true, commands: [] }] }) as never
const keys = (serverId: number) => useBots.getState().serverBots[serverId]?.map(({ key }) => key)

beforeEach(() => {
  vi.useFakeTimers()
  signIn()
})

afterEach(() => {
  signOut()
  vi.restoreAllMocks()
  vi.useRealTimers()
})

it('asks for a list once a minute, and again after a failure', async () => {
  const ask = vi
    .spyOn(api, 'serverBots')
    .mockRejectedValueOnce(new Error('away'))
    .mockResolvedValue(bots('a'))
  expect(await loadServerBots(0)).toBe(false)
  expect(await loadServerBots(5)).toBe(false)
  expect(keys(5)).toBeUndefined()
  expect(await Promise.all([loadServerBots(5), loadServerBots(5, { fresh: true })])).toEqual([true, true])
  expect(await loadServerBots(5)).toBe(true)
  expect(ask).toHaveBeenCalledTimes(2)
  vi.advanceTimersByTime(60_000)
  await loadServerBots(5)
  expect(ask).toHaveBeenCalledTimes(3)
})

it('lets no answer from before a change pass for a new one', async () => {
  const old = later<never>()
  const ask = vi.spyOn(api, 'serverBots').mockReturnValueOnce(old.answer).mockResolvedValue(bots('new'))
  const first = loadServerBots(5)
  const { rev } = useBots.getState()
  tell('server:changed', { serverId: 5, what: 'members' })
  expect(useBots.getState().rev).toBe(rev + 1)
  expect(await loadServerBots(5)).toBe(true)
  old.resolve(bots('old'))
  expect(await first).toBe(false)
  expect(keys(5)).toEqual(['new'])
  forgetServerBots(6)
  await loadServerBots(5)
  expect(ask).toHaveBeenCalledTimes(2)
})

it('forgets the commands of a server, and everything when its user leaves', async () => {
  const ask = vi.spyOn(api, 'channelCommands').mockResolvedValue({ apps: [] })
  await Promise.all([loadChannelCommands(1, 5), loadChannelCommands(2, 6), loadChannelCommands(3, 0)])
  tell('bot:commands', { serverId: 5 })
  await Promise.all([loadChannelCommands(1, 5), loadChannelCommands(2, 6), loadChannelCommands(3, 0)])
  expect(ask.mock.calls.map(([id]) => id)).toEqual([1, 2, 3, 1, 3])

  tell('bot:ephemeral', { channelId: 1, senderName: 'Bot' })
  expect(useBots.getState().ephemeral[1]).toHaveLength(1)
  const late = later<{ apps: never[] }>()
  ask.mockReturnValueOnce(late.answer)
  const loading = loadChannelCommands(9, 5)
  signOut()
  late.resolve({ apps: [] })
  expect(await loading).toBe(false)
  expect(useBots.getState()).toMatchObject({ ephemeral: {}, channelApps: {} })
})

it('answers each question with its own suggestions, in time or with none', async () => {
  expect(await suggest({ channelId: 1, name: 'play', value: 'lo' })).toEqual([])
  connect()
  const asked = [1, 2, 3].map((channelId) => suggest({ channelId, name: 'play', value: 'lo' }))
  const ids = socket.told('bot:autocomplete').map((call) => (call as { reqId: string }).reqId)
  const choices = [{ name: 'Lofi', value: 'lofi' }, { name: 'x', value: '' }, null] as never
  tell('bot:autocomplete', { reqId: ids[1]!, choices })
  expect(await asked[1]).toEqual([{ name: 'Lofi', value: 'lofi' }])
  vi.advanceTimersByTime(4000)
  expect(await asked[0]).toEqual([])
})

it('presses a button without values, and a menu with them', async () => {
  const press = { channelId: 1, messageId: 2, customId: 'a' }
  expect(await pressButton(press)).toEqual({ error: 'offline' })
  connect()
  const answers = vi.fn().mockResolvedValueOnce(null).mockRejectedValueOnce(new Error('late'))
  Object.assign(socket, { timeout: () => ({ emitWithAck: answers }) })
  expect(await pressButton(press)).toEqual({})
  expect(await pressButton({ ...press, values: [] })).toEqual({ error: 'timeout' })
  expect(answers.mock.calls.map(([, call]) => (call as { values?: unknown }).values)).toEqual([undefined, []])
})
