import { beforeEach, describe, expect, it, vi } from 'vitest'
import { useCall } from '@/calls/callStore'
import { getPrefs } from '@/core/prefs'
import { useLangStore } from '@/i18n/langState'
import { useChat } from '@/messaging/chats/chatStore'
import type { Message } from '@/messaging/messages/records'
import { aMessage, aUser } from '@/messaging/testRecords'
import type { LockScreenInfo, SoundPlayer, SoundStatus } from '@/platform/types'
import { useToast } from '@/ui/toast/toast'
import { usePlayer } from './playerStore'

const platform = vi.hoisted(() => ({
  tell: (_status: object) => {},
  calls: [] as string[],
  isSilent: true,
  shown: null as object | null,
  command: (_payload: object) => {},
  modeReady: Promise.resolve(),
  now: 0,
}))

vi.mock('@/platform/device/monotonic', () => ({ monotonicNow: () => platform.now }))
vi.mock('@/platform/media/soundPlayer', () => ({
  createSoundPlayer(onStatus: (status: SoundStatus) => void): SoundPlayer {
    platform.tell = onStatus as typeof platform.tell
    const note = (call: string) => void platform.calls.push(call)
    return {
      source: null,
      load: (url) => note(`load ${url.split('/').at(-1)}`),
      play: () => note('play'),
      pause: () => (platform.isSilent = true),
      seek: async (seconds) => note(`seek ${seconds}`),
      setRate: (rate) => note(`rate ${rate}`),
      showControls: () => note('own controls'),
      updateControls: () => {},
      hideControls: () => {},
    }
  },
  musicMode: () => platform.modeReady,
  askForNotices: async () => {},
}))
vi.mock('@/platform/media/tavikMedia', () => ({
  TavikMedia: {
    activate: (_source: unknown, info: LockScreenInfo) => (platform.shown = info),
    update: (info: LockScreenInfo) => (platform.shown = info),
    deactivate: () => (platform.shown = null),
    addListener(_event: string, listener: typeof platform.command) {
      platform.command = listener
    },
  },
}))

const note = (id: number, more: Partial<Message> = {}) =>
  aMessage({ id, type: 'file', fileName: `voice-${id}.m4a`, fileUrl: `/uploads/${id}`, ...more })
const song = (id: number) => note(id, { fileName: `song-${id}.wav` })

const player = () => usePlayer.getState()
const turn = () => new Promise((resolve) => setTimeout(resolve))
const report = (status: Partial<SoundStatus>) =>
  platform.tell({
    playing: false,
    buffering: false,
    finished: false,
    failed: false,
    duration: 60,
    position: 0,
    ...status,
  })

async function play(message: Message) {
  player().playMessage(message)
  await turn()
  platform.now += 1000
  report({ playing: true, position: 1 })
}

const setMessages = (...list: Message[]) => useChat.setState({ messages: { 1: list } })

beforeEach(() => {
  player().stop()
  useLangStore.setState({ lang: 'en' })
  useCall.setState({ call: null, incoming: null })
  useChat.setState({ status: 'signedIn', user: aUser({ id: 1 }) })
  setMessages(note(1), song(2), note(3))
  platform.calls = []
  platform.modeReady = Promise.resolve()
})

it('plays the notes of a chat one after the other, with those that come meanwhile', async () => {
  await play(note(1))
  expect(player()).toMatchObject({ playing: true, position: 1, duration: 60 })
  report({ finished: true })
  await turn()
  expect(player().track?.messageId).toBe(3)
  expect(platform.shown).toMatchObject({ title: 'Sara', hasNext: false })
  setMessages(note(1), note(3), note(4))
  expect(platform.shown).toMatchObject({ hasNext: true })
  report({ finished: true })
  await turn()
  expect(player().track?.messageId).toBe(4)
  report({ finished: true })
  expect(player()).toMatchObject({ track: null, playing: false, queue: [] })
  expect(platform.shown).toBeNull()
})

it('ends a sound shorter than the time in which a new one may stand still', async () => {
  player().playMessage(song(2))
  await turn()
  report({})
  expect(player().playing).toBe(true)
  report({ finished: true, duration: 0.3 })
  expect(player().track).toBeNull()
})

it('goes by the last wish, however slowly the phone gets ready', async () => {
  let ready = () => {}
  platform.modeReady = new Promise((resolve) => (ready = resolve))
  player().playMessage(note(1))
  player().playMessage(note(3))
  player().toggle()
  ready()
  await turn()
  expect(platform.calls).toEqual(['load 3', 'rate 1'])
  expect(player()).toMatchObject({ playing: false, track: { messageId: 3 } })
})

it('keeps the speed of voice notes, apart from that of music', async () => {
  await play(note(1))
  player().cycleRate()
  await play(note(3))
  expect([player().rate, getPrefs().voiceRate]).toEqual([1.5, 1.5])
  await play(song(2))
  expect(player().rate).toBe(1)
  await play(note(1))
  player().cycleRate()
  player().cycleRate()
})

it('winds within the track, and begins anew from its end', async () => {
  await play(note(1))
  player().seek(500)
  expect(player().position).toBeCloseTo(59.9)
  player().pause()
  player().toggle()
  await turn()
  expect(platform.calls.slice(-2)).toEqual(['seek 0', 'play'])
})

describe('falls silent', () => {
  it.each([
    ['when a call rings', () => useCall.setState({ incoming: {} as never }), 1],
    ['when a call begins', () => useCall.setState({ call: {} as never }), 1],
    ['when the user leaves', () => useChat.setState({ status: 'switching' }), undefined],
  ])('%s', async (_, happen, track) => {
    await play(note(1))
    player().openSheet()
    happen()
    expect(player()).toMatchObject({ playing: false, sheetOpen: false })
    expect(player().track?.messageId).toBe(track)
    expect(platform.shown).toBeNull()
  })

  it('again when the phone takes up what was closed', async () => {
    await play(note(1))
    player().stop()
    platform.isSilent = false
    report({ playing: true })
    expect(platform.isSilent).toBe(true)
  })

  it('with a word when a file cannot be played', async () => {
    await play(note(1))
    report({ failed: true })
    expect(player().track).toBeNull()
    expect(useToast.getState().message).toBe("Couldn't play this file")
  })
})

it('obeys the buttons of the lock screen', async () => {
  platform.command({ command: 'play' })
  await play(note(1))
  platform.command({ command: 'pause' })
  expect(player().playing).toBe(false)
  platform.command({ command: 'explode' })
  platform.command({ command: 'next' })
  await turn()
  expect(player()).toMatchObject({ playing: true, track: { messageId: 3 } })
  platform.command({ command: 'stop' })
  expect(player().track).toBeNull()
})
