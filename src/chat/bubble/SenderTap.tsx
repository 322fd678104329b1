import type { ReactNode } from 'react'
import { Pressable, StyleSheet } from 'react-native'
import { isolate } from '@/i18n/direction'
import { t } from '@/i18n/text'

const look = ({ pressed }: { pressed: boolean }) => [styles.area, pressed && styles.pressed]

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
      style={look}
    >
      {children}
    </Pressable>
  )
}

const styles = StyleSheet.create({
  // A long name is cut where the bubbles end.
  area: { maxWidth: '100%' },
  pressed: { opacity: 0.7 },
})
