import { useRef, useState } from 'react'
import type { GestureResponderEvent, View } from 'react-native'
import { HeaderButton } from '@/chat/HeaderButton'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import type { Conversation } from '@/messaging/messages/records'
import { anchorFromEvent, measureAnchor } from '@/ui/popover/anchor'
import type { PopoverAnchor } from '@/ui/popover/popoverPlacement'
import { ChatMenu } from './ChatMenu'

export function ChatMenuButton({ id }: { id: number }) {
  const button = useRef<View>(null)
  const [opened, setOpened] = useState<{ conv: Conversation; anchor: PopoverAnchor } | null>(null)

  const open = async (event: GestureResponderEvent) => {
    const pressed = anchorFromEvent(event)
    const anchor = (await measureAnchor(button.current)) ?? pressed
    const conv = useChat.getState().conversations.find((row) => row.id === id)
    if (conv) setOpened({ conv, anchor })
  }
  return (
    <>
      <HeaderButton ref={button} icon="more" label={t('chat.more')} active={opened !== null} onPress={open} />
      <ChatMenu
        conv={opened?.conv ?? null}
        anchor={opened?.anchor ?? null}
        haptic={null}
        head={false}
        onClose={() => setOpened(null)}
      />
    </>
  )
}
