import type { ChatPartner } from '@/core/protocol'
import { isolate } from '@/i18n/direction'
import { clearHistoryKey, MUTE_CHOICES } from '@/i18n/listTexts'
import { t } from '@/i18n/text'
import type { Conversation } from '@/messaging/messages/records'

/** null where nothing can be muted. */
export function chatMuteLabels({
  type,
  name,
  isSaved,
}: Pick<Conversation, 'type' | 'name' | 'isSaved'>): { mute: string; unmute: string } | null {
  if (isSaved) return null
  if (type === 'group') return { mute: t('chats.muteGroup'), unmute: t('chats.unmuteGroup') }
  const known = name?.trim()
  if (!known) return { mute: t('chats.muteChat'), unmute: t('chats.unmuteChat') }
  const vars = { name: isolate(known) }
  return { mute: t('chats.muteName', vars), unmute: t('chats.unmuteName', vars) }
}

export const chatMuteOptions = () => MUTE_CHOICES.map(({ minutes, key }) => ({ minutes, label: t(key) }))

type Kind = Pick<Conversation, 'type' | 'isSaved' | 'isService' | 'isOwner' | 'otherUser'>

/** Nobody else reads the chat: saved messages, and what the service writes to the user. */
const isAlone = ({ isSaved, isService, otherUser }: Kind): boolean =>
  isSaved || isService || otherUser?.isSystem === true

/** Whom a private chat is with, where that is a person. */
export const otherPerson = (row: Kind): ChatPartner | null =>
  row.type === 'private' && !isAlone(row) ? row.otherUser : null

export type GoneKind = 'leave' | 'deleteGroup' | 'delete'

/** How the user can be rid of a chat. */
export function goneKind(row: Kind): GoneKind | null {
  if (isAlone(row)) return null
  if (row.type === 'private') return 'delete'
  return row.isOwner ? 'deleteGroup' : 'leave'
}

export const canClearForEveryone = (row: Kind): boolean =>
  row.type === 'group' ? row.isOwner : otherPerson(row) !== null

export const clearBodyKey = (row: Kind, forEveryone: boolean) =>
  clearHistoryKey(isAlone(row) ? 'self' : row.type, forEveryone)
