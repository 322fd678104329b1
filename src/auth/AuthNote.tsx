import { Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import { Icon } from '@/ui/Icon'
import type { IconName } from '@/ui/iconPaths'
import { AppText } from '@/ui/text/AppText'
import { readingRow } from '@/ui/text/readingRow'
import { colors, fonts, textStyles } from '@/ui/theme'
import { noteColors, type Tone } from './authColors'
import { authStyles, toneBox } from './authStyles'

interface AuthNoteProps {
  tone: Tone
  icon: IconName
  title?: string
  text: string
  action?: { label: string; onPress: () => void }
  style?: StyleProp<ViewStyle>
}

export function AuthNote({ tone, icon, title, text, action, style }: AuthNoteProps) {
  return (
    <View style={[styles.box, readingRow(), toneBox(tone), style]}>
      <View style={styles.icon}>
        <Icon name={icon} size={18} color={noteColors[tone].icon} />
      </View>
      <View style={authStyles.fill}>
        {title ? <AppText style={authStyles.noteTitle}>{title}</AppText> : null}
        <AppText style={authStyles.note}>{text}</AppText>
        {action ? (
          <Pressable accessibilityRole="button" hitSlop={8} onPress={action.onPress}>
            <AppText style={styles.action}>{action.label}</AppText>
          </Pressable>
        ) : null}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  box: { gap: 10, marginBottom: 18, padding: 14, borderRadius: 16, borderWidth: 1 },
  icon: { marginTop: 2 },
  action: { ...textStyles.note, fontFamily: fonts.semibold, marginTop: 6, color: colors.accent },
})
