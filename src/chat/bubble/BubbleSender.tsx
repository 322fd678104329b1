import { StyleSheet, Text, View } from 'react-native'
import { Avatar } from '@/avatars/Avatar'
import { useName } from '@/core/displayNames'
import type { Message } from '@/messaging/messages/records'
import { colors, fonts } from '@/ui/theme'
import { useTextSizes } from './chatSized'
import { SenderTap } from './SenderTap'

interface SenderProps {
  message: Message
  onPress?: () => void
}

export function SenderAvatar({ message, shown, onPress }: SenderProps & { shown: boolean }) {
  const name = useName(message.senderId, message.senderName)
  if (!shown) return <View style={styles.noAvatar} />
  return (
    <SenderTap name={name} onPress={onPress}>
      <Avatar
        size="xs"
        name={name}
        id={message.senderId}
        userId={message.senderId}
        uri={message.senderAvatar}
      />
    </SenderTap>
  )
}

export function SenderName({ message, onPress }: SenderProps) {
  const name = useName(message.senderId, message.senderName)
  const sizes = useTextSizes()
  return (
    <SenderTap name={name} onPress={onPress}>
      <Text numberOfLines={1} style={[styles.name, sizes.small]}>
        {name}
      </Text>
    </SenderTap>
  )
}

const styles = StyleSheet.create({
  noAvatar: { width: 32 },
  name: { paddingHorizontal: 4, paddingBottom: 3, color: colors.accent, fontFamily: fonts.semibold },
})
