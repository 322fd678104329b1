import { beforeEach, expect, it, vi } from 'vitest'
import { Microphone } from './microphone.web'

interface Track {
  enabled: boolean
  muted: boolean
  onmute?: () => void
  stop: () => void
}

const PLAIN = { echoCancellation: false, noiseSuppression: false, autoGainControl: false }
const tell = vi.fn()
let tracks: Track[]
let microphone: Microphone

beforeEach(() => {
  tracks = []
  tell.mockClear()
  microphone = new Microphone(tell)
  const getUserMedia = async () => {
    const track: Track = { enabled: true, muted: false, stop: vi.fn() }
    tracks.push(track)
    return { getTracks: () => [track], getAudioTracks: () => [track] }
  }
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia } })
})

it('stays silent while muted, however often it is opened', async () => {
  const heard = () => tracks.map(({ enabled }) => enabled)
  microphone.setMuted(true)
  await microphone.open(PLAIN)
  await microphone.open(PLAIN)
  expect(heard()).toEqual([false, false])
  microphone.setMuted(false)
  expect(heard()).toEqual([false, true])
})

it('lets go of what was opened too late', async () => {
  const opening = microphone.open(PLAIN)
  microphone.close()
  expect([await opening, microphone.isOpen]).toEqual([null, false])
  expect(tracks[0]?.stop).toHaveBeenCalled()
})

it('tells that an interruption is over when it is opened anew', async () => {
  await microphone.open(PLAIN)
  Object.assign(tracks[0] ?? {}, { muted: true })
  tracks[0]?.onmute?.()
  expect(tell).toHaveBeenLastCalledWith('onInterruption', { active: true })
  await microphone.open(PLAIN)
  expect(tell).toHaveBeenLastCalledWith('onInterruption', { active: false })
})
