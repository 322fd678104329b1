import { accountsTexts } from '@/i18n/texts/accounts'
import { botsTexts } from '@/i18n/texts/bots'
import { callsTexts } from '@/i18n/texts/calls'
import { chatTexts } from '@/i18n/texts/chat'
import { commonTexts } from '@/i18n/texts/common'
import { gatesTexts } from '@/i18n/texts/gates'
import { groupsTexts } from '@/i18n/texts/groups'
import { homeTexts } from '@/i18n/texts/home'
import { mediaTexts } from '@/i18n/texts/media'
import { moderationTexts } from '@/i18n/texts/moderation'
import { notificationsTexts } from '@/i18n/texts/notifications'
import { peopleTexts } from '@/i18n/texts/people'
import { removalTexts } from '@/i18n/texts/removal'
import { reportsTexts } from '@/i18n/texts/reports'
import { securityTexts } from '@/i18n/texts/security'
import { serversTexts } from '@/i18n/texts/servers'
import { settingsTexts } from '@/i18n/texts/settings'
import { signInTexts } from '@/i18n/texts/signIn'
import { webPagesTexts } from '@/i18n/texts/webPages'

export const textTables = {
  ...commonTexts,
  ...accountsTexts,
  ...signInTexts,
  ...gatesTexts,
  ...removalTexts,
  ...homeTexts,
  ...peopleTexts,
  ...groupsTexts,
  ...chatTexts,
  ...callsTexts,
  ...mediaTexts,
  ...serversTexts,
  ...moderationTexts,
  ...botsTexts,
  ...webPagesTexts,
  ...reportsTexts,
  ...settingsTexts,
  ...securityTexts,
  ...notificationsTexts,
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
