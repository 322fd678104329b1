import { Pressable, StyleSheet } from 'react-native'
import type { Message } from '@/messaging/messages/records'
import { Icon } from '@/ui/Icon'
import { colors, whiteA } from '@/ui/theme'
import { openFile } from './openFile'

/** Hands the sound to whatever can play its address. */
export function AudioDisc({ message, isOwn, label }: { message: Message; isOwn: boolean; label: string }) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={() => void openFile(message)}
      style={({ pressed }) => [styles.disc, isOwn && styles.own, pressed && styles.pressed]}
    >
      <Icon name="play" size={18} filled color={isOwn ? colors.bubbleMineText : colors.composerOnAccent} />
    </Pressable>
  )
}

const styles = StyleSheet.create({
  disc: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 20,
    backgroundColor: colors.accent,
  },
  own: { backgroundColor: whiteA(0.2) },
  pressed: { opacity: 0.7 },
})
