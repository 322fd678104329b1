import { expect, it, vi } from 'vitest'
import { setSoundMode } from './soundMode'

const phone = vi.hoisted(() => ({ playsInSilentMode: false, changes: [] as (() => void)[] }))
vi.mock('expo-audio', () => ({
  setAudioModeAsync: (mode: { playsInSilentMode: boolean }) =>
    new Promise<void>((resolve) => {
      phone.changes.push(() => {
        phone.playsInSilentMode = mode.playsInSilentMode
        resolve()
      })
    }),
}))

it('is the one asked for last, also while the phone still changes to another one', async () => {
  const music = setSoundMode('music')
  phone.changes.shift()?.()
  await music
  const modes = [setSoundMode('brief'), setSoundMode('music')]
  for (const change of phone.changes) change()
  await Promise.all(modes)
  expect(phone.playsInSilentMode).toBe(true)
})
