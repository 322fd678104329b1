import { accountsTexts } from './texts/accounts'
import { botsTexts } from './texts/bots'
import { callsTexts } from './texts/calls'
import { chatTexts } from './texts/chat'
import { commonTexts } from './texts/common'
import { contactsTexts } from './texts/contacts'
import { galleryTexts } from './texts/gallery'
import { moderationTexts } from './texts/moderation'
import { notificationsTexts } from './texts/notifications'
import { removalTexts } from './texts/removal'
import { securityTexts } from './texts/security'
import { serversTexts } from './texts/servers'
import { settingsTexts } from './texts/settings'
import { signInTexts } from './texts/signIn'

export const textTables = {
  ...commonTexts,
  ...settingsTexts,
  ...chatTexts,
  ...callsTexts,
  ...serversTexts,
  ...notificationsTexts,
  ...accountsTexts,
  ...removalTexts,
  ...galleryTexts,
  ...contactsTexts,
  ...signInTexts,
  ...securityTexts,
  ...moderationTexts,
  ...botsTexts,
} satisfies Record<string, { fa: string; en: string }>

type Tables = typeof textTables

export type TextKey = keyof Tables

type BaseOf<Key> = Key extends `${infer Base}_one` ? (`${Base}_other` extends TextKey ? Base : never) : never

/** Texts with a singular and a plural form, named without the ending. */
export type PluralKey = BaseOf<TextKey>

type Holes<Text extends string> = Text extends `${string}{${infer Name}}${infer Rest}`
  ? Name | Holes<Rest>
  : never

/** The names of the placeholders in a text. */
export type HolesOf<Key extends TextKey> = Holes<Tables[Key]['fa' | 'en']>
