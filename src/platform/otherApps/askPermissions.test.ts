import { expect, it, vi } from 'vitest'
// With its ending: the tests would take the web half otherwise.
import { askCamera, askMicrophone, askNotifications } from './askPermissions.js'

const phone = vi.hoisted(() => ({ isAsking: false, questions: 0, isSwipedAway: false, comeBack: () => {} }))
vi.mock('@/platform/device/untilInFront', () => ({
  untilBackInFront: () => new Promise<void>((resolve) => (phone.comeBack = resolve)),
}))
vi.mock('react-native', () => ({
  Platform: { Version: 34 },
  PermissionsAndroid: {
    async request() {
      phone.questions += 1
      if (phone.isAsking) return 'never_ask_again'
      phone.isAsking = true
      await new Promise((answered) => setTimeout(answered))
      phone.isAsking = false
      if (phone.isSwipedAway) await new Promise(() => {})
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

it('asks on after a question that was open when the app was swiped away', async () => {
  phone.isSwipedAway = true
  void askCamera()
  await new Promise((later) => setTimeout(later, 10))
  phone.isSwipedAway = false
  phone.comeBack()
  expect(await askMicrophone()).toBe(true)
})
