import { useEffect } from 'react'
import { useWindowDimensions } from 'react-native'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import type { Conversation } from '@/messaging/messages/records'
import { muteHint } from '@/messaging/muteRules'
import { loadBlocked } from '@/messaging/people/blocked'
import type { HapticKind } from '@/ui/haptics'
import { Popover } from '@/ui/popover/Popover'
import type { PopoverAnchor } from '@/ui/popover/popoverPlacement'
import { BlockDialog, ClearDialog, GoneDialog } from './ChatMenuDialogs'
import { CHAT_MENU_WIDTH, ChatMenuHead } from './ChatMenuHead'
import { otherPerson } from './chatMenuRules'
import { useChatMenuItems } from './useChatMenuItems'
import { useMenuRequests } from './useMenuRequests'

interface ChatMenuProps {
  /** Opens the menu while given. */
  conv: Conversation | null
  /** The middle of the window when missing. */
  anchor: PopoverAnchor | null
  onClose: () => void
  /** null: none. */
  haptic?: HapticKind | null
  /** Shows which chat the menu is for. */
  head?: boolean
}

/** What can be done to a whole chat. Its questions outlive the menu, so it stays mounted. */
export function ChatMenu({ conv, anchor, onClose, haptic = 'longPress', head = true }: ChatMenuProps) {
  const window = useWindowDimensions()
  const live = useChat(({ conversations }) => conv && conversations.find(({ id }) => id === conv.id))
  const row = live ?? conv
  const requests = useMenuRequests()
  const items = useChatMenuItems(row, requests)

  const hasPerson = row !== null && otherPerson(row) !== null
  useEffect(() => {
    if (hasPerson) void loadBlocked()
  }, [hasPerson])

  return (
    <>
      <Popover
        visible={row !== null}
        anchor={anchor ?? { x: window.width / 2, y: window.height / 2 }}
        width={CHAT_MENU_WIDTH}
        haptic={haptic ?? undefined}
        header={row && head ? <ChatMenuHead conv={row} hint={muteHint(row.mutedUntil)} /> : undefined}
        items={items}
        accessibilityLabel={row?.isSaved ? t('chats.saved') : row?.name}
        onClose={onClose}
      />
      <BlockDialog person={requests.blocking} onDone={requests.close} />
      <GoneDialog request={requests.leaving} onDone={requests.close} />
      <ClearDialog conv={requests.clearing} onDone={requests.close} />
    </>
  )
}
