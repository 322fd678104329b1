import { Avatar, SavedAvatar } from '@/avatars/Avatar'
import { t } from '@/i18n/text'
import type { Conversation } from '@/messaging/messages/records'
import { MenuHead } from '@/ui/popover/MenuHead'

export const CHAT_MENU_WIDTH = 240

/** Stands above the menu and tells which chat it is for. */
export function ChatMenuHead({ conv, hint }: { conv: Conversation; hint: string }) {
  const { id, type, isSaved, avatar, otherUser } = conv
  const name = isSaved ? t('chats.saved') : conv.name
  const picture = isSaved ? (
    <SavedAvatar size="sm" />
  ) : (
    <Avatar size="sm" name={name} id={type === 'group' ? id : otherUser?.id} uri={avatar} />
  )
  return <MenuHead width={CHAT_MENU_WIDTH} picture={picture} name={name} hint={hint} />
}
