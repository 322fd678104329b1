import type { PhonePermissions } from '@/platform/types'

const nothing = async () => {}

/** A browser asks for notices itself, and knows none of the others. */
export const phonePermissions: PhonePermissions = {
  noticesAllowed: async () =>
    typeof Notification === 'undefined' ? null : Notification.permission === 'granted',
  // Once refused, it does not ask again.
  allowNotices: async () => (await Notification.requestPermission()) !== 'denied',
  fullScreenAllowed: async () => null,
  openFullScreenPage: nothing,
  openPopupsPage: nothing,
  openAutostartPage: nothing,
}
