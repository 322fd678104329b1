import type { ReactNode } from 'react'
import { Pressable } from 'react-native'
import { isolate } from '@/i18n/direction'
import { t } from '@/i18n/text'

const dimmed = ({ pressed }: { pressed: boolean }) => pressed && { opacity: 0.7 }

/** Opens a sender's profile from the avatar or the name. */
export function SenderTap({
  onPress,
  name,
  children,
}: {
  onPress?: () => void
  name: string
  children: ReactNode
}) {
  if (!onPress) return children
  return (
    <Pressable
      hitSlop={4}
      accessibilityRole="button"
      accessibilityLabel={t('chat.senderProfile', { name: isolate(name) })}
      onPress={onPress}
      style={dimmed}
    >
      {children}
    </Pressable>
  )
}
