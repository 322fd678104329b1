import { expect, it, vi } from 'vitest'
// With its ending: the tests would take the web half otherwise.
import { callSound } from './callSound.js'

const phone = vi.hoisted(() => ({ mode: 'normal', speaker: false, believed: '' }))
const later = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

vi.mock('expo-audio', () => ({ setAudioModeAsync: async () => {} }))
vi.mock('../media/keepAwake', () => ({ takeDisplayBack() {} }))
vi.mock('@/platform/otherApps/askPermissions', () => ({ askBluetooth: async () => false }))
vi.mock('react-native-incall-manager', () => ({
  default: {
    start: () => Object.assign(phone, { mode: 'call', speaker: false, believed: 'EARPIECE' }),
    stop: () => Object.assign(phone, { mode: 'normal', speaker: false }),
    async chooseAudioRoute(route: string) {
      if (route !== phone.believed) phone.speaker = route === 'SPEAKER_PHONE'
      phone.believed = route
    },
    setSpeakerphoneOn(on: boolean) {
      if (on !== phone.speaker) Object.assign(phone, { mode: 'call', speaker: on })
    },
  },
}))
// A web view sets the phone as it opens its microphone, and a while after it has closed it.
vi.mock('@/platform/voice/pageVoice', () => ({
  pageVoice: {
    start: () => later(100).then(() => (phone.speaker = true)),
    setCapture: async () =>
      void later(300).then(() => Object.assign(phone, { mode: 'normal', speaker: true })),
    stop: async () => {},
  },
}))

vi.useFakeTimers()

it('plays a call where its user wants it, though the web view opens its microphone, and leaves it to LiveKit', async () => {
  void callSound.start({ speaker: false, capture: true })
  await vi.advanceTimersByTimeAsync(200)
  expect(phone).toMatchObject({ mode: 'call', speaker: false })
  await callSound.setSpeaker(true)
  await callSound.setCapture(false)
  await vi.advanceTimersByTimeAsync(5000)
  expect(phone).toMatchObject({ mode: 'call', speaker: true })
  void callSound.setCapture(false)
  await callSound.stop()
  await vi.advanceTimersByTimeAsync(5000)
  expect(phone.mode).toBe('normal')
})
