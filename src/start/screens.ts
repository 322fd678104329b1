import type { ScreenTransition } from '@/platform/screen/screenTransition'

type Screens = readonly (readonly [route: string, transition?: ScreenTransition])[]

/** Behind the sign-in, for accounts without a gate. */
export const openScreens: Screens = [
  ['index'],
  ['contacts'],
  ['me'],
  ['server/[id]'],
  ['server-settings'],
  ['server-members'],
  ['channel/[id]'],
  ['chat/[id]'],
  ['chat-info/[id]'],
  ['new-group', 'fade_from_bottom'],
  ['friends'],
  ['settings'],
  ['settings-notifications'],
  ['settings-voice'],
  ['settings-appearance'],
  ['settings-privacy'],
  ['devices'],
  ['two-factor'],
  ['abuse-report', 'fade_from_bottom'],
  ['profile'],
  ['account-removal'],
  ['username'],
  ['report'],
  ['call', 'fade_from_bottom'],
  ['games', 'fade_from_bottom'],
  ['world', 'fade_from_bottom'],
  ['shop', 'fade_from_bottom'],
  ['contacts-intro', 'fade_from_bottom'],
  ['contacts-found', 'fade_from_bottom'],
  ['contact-edit', 'fade_from_bottom'],
]

export const gatedScreens: Screens = [['account', 'fade']]
export const entryScreens: Screens = [['login', 'fade']]
