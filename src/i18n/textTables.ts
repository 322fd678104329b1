import { accountsTexts } from '@/i18n/texts/accounts'
import { botsTexts } from '@/i18n/texts/bots'
import { callsTexts } from '@/i18n/texts/calls'
import { chatTexts } from '@/i18n/texts/chat'
import { commonTexts } from '@/i18n/texts/common'
import { contactsTexts } from '@/i18n/texts/contacts'
import { galleryTexts } from '@/i18n/texts/gallery'
import { moderationTexts } from '@/i18n/texts/moderation'
import { notificationsTexts } from '@/i18n/texts/notifications'
import { removalTexts } from '@/i18n/texts/removal'
import { securityTexts } from '@/i18n/texts/security'
import { serversTexts } from '@/i18n/texts/servers'
import { settingsTexts } from '@/i18n/texts/settings'
import { signInTexts } from '@/i18n/texts/signIn'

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
