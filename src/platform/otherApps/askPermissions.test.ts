import { expect, it, vi } from 'vitest'
// With its ending: the tests would take the web half otherwise.
import { askCamera, askNotifications } from './askPermissions.js'

const phone = vi.hoisted(() => ({ isAsking: false, questions: 0 }))
vi.mock('react-native', () => ({
  Platform: { Version: 34 },
  PermissionsAndroid: {
    async request() {
      phone.questions += 1
      if (phone.isAsking) return 'never_ask_again'
      phone.isAsking = true
      await new Promise((answered) => setTimeout(answered))
      phone.isAsking = false
      return 'granted'
    },
  },
}))

it('asks for the camera of a first video call though another question stands open', async () => {
  void askNotifications()
  expect(await askCamera()).toBe(true)
})

it('leaves who has refused notices in peace for the rest of the run', async () => {
  await askNotifications()
  phone.questions = 0
  await askNotifications()
  expect(phone.questions).toBe(0)
})
