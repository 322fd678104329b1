import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { api } from '@/core/service/api'
import { ApiError } from '@/core/service/apiError'
import { t } from '@/i18n/text'
import { later, signIn, signOut, socket } from '@/messaging/testService'
import { useToast } from '@/ui/toast/toast'
import { readChannelApps, readServerBots } from '../botRecords'
import { useBots } from '../botsStore'
import { createSlash, type SlashController } from './slashController'

vi.mock('@/core/service/socket', async () => (await import('@/messaging/testService')).socketModule)
vi.mock('@/messaging/chats/chatStore', () => import('@/messaging/testService'))

const [app] = readChannelApps({
  apps: [{ id: 7, name: 'App', commands: [{ name: 'note', options: [{ name: 'text', type: 'string' }] }] }],
})
const item = { kind: 'app', app: app!, cmd: app!.commands[0]! } as const

const answers = vi.fn()
const post = vi.fn()
const onReturn = vi.fn()
let slash: SlashController
let composer = ''
const form = () => slash.store.getState().form

/** As the composer does it: it empties itself once the text is claimed. */
function send(text: string): boolean {
  slash.textHook.onText(text)
  const claimed = slash.claim(text, post, onReturn)
  composer = ''
  slash.textHook.onText('')
  return claimed
}

beforeEach(() => {
  vi.useFakeTimers()
  signIn()
  socket.connected = true
  post.mockReset()
  onReturn.mockReset()
  answers.mockReset().mockResolvedValue({})
  Object.assign(socket, { timeout: () => ({ emitWithAck: answers }) })
  const commands = [{ name: 'play', aliases: ['p'], required: true }]
  const serverBots = { 5: readServerBots({ bots: [{ key: 'music', installed: true, commands }] }) }
  useBots.setState({ serverBots, channelApps: { 9: [app!] } })
  slash = createSlash(5, 9)
  slash.textHook.bind((text) => {
    composer = text
    slash.textHook.onText(text)
  })
})

afterEach(() => {
  signOut()
  vi.restoreAllMocks()
  vi.useRealTimers()
})

it('runs a command by its own name, and asks for what is missing', async () => {
  expect(send('hello')).toBe(false)
  expect(send('/p')).toBe(true)
  expect(answers).not.toHaveBeenCalled()
  vi.runAllTimers()
  expect(composer).toBe('/play ')
  expect(send('/p lofi')).toBe(true)
  expect(answers).toHaveBeenCalledWith('bot:command', expect.objectContaining({ name: 'play', args: 'lofi' }))
})

it('sends a text that begins like a command where the service refuses the lists of commands', async () => {
  const refusal = new ApiError('HTTP 404', 404)
  vi.spyOn(api, 'channelCommands').mockRejectedValue(refusal)
  vi.spyOn(api, 'serverBots').mockRejectedValue(refusal)
  useBots.setState({ serverBots: {}, channelApps: {} })
  expect(send('/shrug')).toBe(true)
  await vi.advanceTimersByTimeAsync(0)
  expect(post).toHaveBeenCalledOnce()
  expect(send('/shrug')).toBe(false)
})

it('holds a text back until the commands are known', async () => {
  const apps = later<never>()
  vi.spyOn(api, 'channelCommands').mockReturnValue(apps.answer)
  vi.spyOn(api, 'serverBots').mockResolvedValue({ bots: [] })
  useBots.setState({ serverBots: {}, channelApps: {} })
  expect(['/', '/usr/bin', 'hi'].map(send)).toEqual([false, false, false])
  expect(['/note late', '/shrug'].map(send)).toEqual([true, true])
  await vi.advanceTimersByTimeAsync(1000)
  expect(answers).not.toHaveBeenCalled()
  expect(post).not.toHaveBeenCalled()
  apps.resolve({ apps: [app] } as never)
  await vi.advanceTimersByTimeAsync(0)
  expect(answers).toHaveBeenCalledWith('bot:command', expect.objectContaining({ name: 'note' }))
  expect(post).toHaveBeenCalledTimes(1)
})

it.each([
  ['fails', true, () => Promise.reject(new Error('away')), 'music.err.timeout'],
  ['does not come', true, () => new Promise<never>(() => {}), 'music.err.timeout'],
  ['fails offline', false, () => Promise.reject(new Error('away')), 'music.err.offline'],
] as const)('gives back what may be a command when a list %s', async (_, connected, answer, reason) => {
  vi.spyOn(api, 'channelCommands').mockResolvedValue({ apps: [] })
  vi.spyOn(api, 'serverBots').mockImplementation(answer)
  useBots.setState({ serverBots: {}, channelApps: {} })
  socket.connected = connected
  send('/play something private')
  await vi.advanceTimersByTimeAsync(5000)
  expect(post).not.toHaveBeenCalled()
  expect(composer).toBe('/play something private')
  expect(onReturn).toHaveBeenCalledTimes(1)
  expect(useToast.getState().message).toBe(t(reason))

  send('/play something private')
  signIn(2)
  await vi.advanceTimersByTimeAsync(5000)
  expect(post).not.toHaveBeenCalled()
  expect(composer).toBe('')
})

it('runs the command whose row was tapped, also when it is sent again after a refusal', async () => {
  const { serverBots } = useBots.getState()
  const [first] = serverBots[5]!
  const second = { ...first!, key: 'second' }
  useBots.setState({ serverBots: { 5: [first!, second] } })
  slash.textHook.onText('/')
  slash.complete({ kind: 'cmd', bot: second, cmd: second.commands[0]! })
  expect(composer).toBe('/play ')
  answers.mockResolvedValueOnce({ error: 'slow_down' })
  const bots = () => answers.mock.calls.map(([, call]) => (call as { bot: string }).bot)
  send('/play ')
  await vi.advanceTimersByTimeAsync(0)
  expect(composer).toBe('/play ')
  send('/play lofi')
  await vi.advanceTimersByTimeAsync(0)
  expect(composer).toBe('/play lofi')
  send('/play lofi')
  expect(bots()).toEqual(['second', 'second'])
  send('/play lofi')
  expect(bots()).toEqual(['second', 'second', 'music'])
})

it('runs the command that stands there, though the row of another was tapped before', () => {
  slash.complete({ kind: 'app', app: app!, cmd: { name: 'ping' } })
  expect(send('/note late')).toBe(true)
  expect(answers).toHaveBeenCalledWith('bot:command', expect.objectContaining({ app: 7, name: 'note' }))
})

it('leaves words in the composer that the form has no field for', () => {
  const cmd = { name: 'toggle', options: [{ name: 'on', type: 'boolean' as const }] }
  useBots.setState({ channelApps: { 9: [{ ...app!, commands: [cmd] }] } })
  send('/toggle now please')
  vi.runAllTimers()
  expect(form()?.cmd.name).toBe('toggle')
  expect(composer).toBe('now please')
})

it('tells no other user of a refusal', async () => {
  answers.mockResolvedValue({ error: 'slow_down' })
  useToast.getState().hide()
  send('/play lofi')
  signIn(2)
  await vi.advanceTimersByTimeAsync(0)
  expect(useToast.getState().message).toBeNull()
})

it('gives a refused command back, once nothing else is written any more', async () => {
  answers.mockResolvedValue({ error: 'slow_down' })
  send('/play lofi')
  await vi.advanceTimersByTimeAsync(0)
  expect(useToast.getState().message).toBeTruthy()
  expect(composer).toBe('/play lofi')
  send('/play lofi')
  slash.textHook.onText('hi')
  await vi.advanceTimersByTimeAsync(0)
  expect(composer).toBe('')
  send('hi')
  await vi.advanceTimersByTimeAsync(0)
  expect(composer).toBe('/play lofi')
})

it('keeps the answer for a closed form away from the same form opened again', async () => {
  let answer: (reply: object) => void = () => {}
  answers.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  slash.complete(item)
  const running = slash.submitForm()
  void slash.submitForm()
  expect(answers).toHaveBeenCalledTimes(1)
  slash.closeForm()
  slash.complete(item)
  slash.setValue('text', 'new words')
  answer({})
  await running
  expect(form()?.values.get('text')).toBe('new words')
  expect(form()?.busy).toBe(false)
})

it('shows a refused value at its field, and closes when all is well', async () => {
  slash.complete(item)
  slash.setValue('text', 'a')
  answers.mockResolvedValueOnce({ error: 'bad_option', option: 'text', why: 'length' })
  await slash.submitForm()
  expect(form()).toMatchObject({ busy: false, error: { error: 'length', option: 'text' } })
  answers.mockResolvedValueOnce({ error: 'bad_option', option: 'gone', why: 'unknown' })
  useToast.getState().hide()
  await slash.submitForm()
  expect(useToast.getState().message).toContain('gone')
  answers.mockResolvedValueOnce({ error: 'timeout' })
  await slash.submitForm()
  expect(form()?.values.get('text')).toBe('a')
  await slash.submitForm()
  expect(form()).toBeNull()
})
