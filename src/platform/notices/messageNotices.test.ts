import { beforeEach, expect, it, vi } from 'vitest'
// With its ending: the tests would take the web half otherwise.
import type * as MessageNotices from './messageNotices.js'

interface Notification {
  id: string
  android: { style: { type: number; messages: { text: string }[] } }
}

const phone = vi.hoisted(() => ({ notices: new Map<string, Notification>(), picture: Promise.resolve() }))
vi.mock('react-native-notify-kit', () => ({
  AndroidImportance: {},
  AndroidStyle: { MESSAGING: 3 },
  default: {
    createChannel: async ({ id }: { id: string }) => id,
    async displayNotification(notification: Notification) {
      await phone.picture
      phone.notices.set(notification.id, notification)
    },
    getDisplayedNotifications: async () =>
      [...phone.notices].map(([id, notification]) => ({ id, notification })),
    cancelNotification: async (id: string) => void phone.notices.delete(id),
  },
}))

const message = {
  ...{ conversationId: 7, account: 1, senderName: 'Sara', senderAvatar: '', groupName: '', sentAt: 0 },
  ...{ you: 'You', channelName: 'Messages', sound: true, vibrate: true },
}
const texts = () =>
  [...phone.notices.values()].flatMap(({ android }) => android.style.messages.map(({ text }) => text))

let notices: typeof MessageNotices
async function startProgram(): Promise<void> {
  vi.resetModules()
  notices = await import('./messageNotices.js')
}
beforeEach(async () => {
  phone.notices.clear()
  phone.picture = Promise.resolve()
  await startProgram()
})

it('keeps what a notice has told, though each push finds the program ended', async () => {
  await notices.showMessageNotification({ ...message, text: 'Hi' })
  await startProgram()
  void notices.showMessageNotification({ ...message, text: 'Are you there?' })
  await notices.showMessageNotification({ ...message, text: 'Call me' })
  expect(texts()).toEqual(['Hi', 'Are you there?', 'Call me'])
})

it.each([
  ['the chat is read', () => notices.cancelConversationNotification(7)],
  ['the account leaves the phone', () => notices.cancelAccountNotifications(1)],
])('leaves no notice whose picture came only after %s', async (_when, leave) => {
  let load = () => {}
  phone.picture = new Promise((resolve) => (load = resolve))
  const showing = notices.showMessageNotification({ ...message, text: 'Hi' })
  await leave()
  load()
  await showing
  expect(texts()).toEqual([])
})
