import { StyleSheet, Text, TextInput, View } from 'react-native'
import { dirStyle, fieldDir } from '@/i18n/direction'
import { localDigits, t, type TextKey } from '@/i18n/text'
import { growingField } from '@/platform/keyboard/growingField'
import { Icon } from '@/ui/Icon'
import type { IconName } from '@/ui/iconPaths'
import { PressScale } from '@/ui/motion/PressScale'
import { AppText } from '@/ui/text/AppText'
import { colors, fonts, textStyles } from '@/ui/theme'
import { actionColors } from './attachColors'

const CAPTION_MAX = 4000
const CIRCLE = 46

interface CaptionBarProps {
  caption: string
  count: number
  onCaption: (caption: string) => void
  onSend: () => void
}

/** Writes and sends, once something is chosen. */
export function CaptionBar({ caption, count, onCaption, onSend }: CaptionBarProps) {
  return (
    <View style={styles.caption}>
      <TextInput
        value={caption}
        onChangeText={onCaption}
        multiline
        maxLength={CAPTION_MAX}
        placeholder={t('gallery.caption')}
        placeholderTextColor={colors.textMuted}
        cursorColor={colors.accent}
        style={[styles.field, growingField, dirStyle(fieldDir(caption))]}
      />
      <PressScale
        scaleTo={0.9}
        onPress={onSend}
        accessibilityRole="button"
        accessibilityLabel={t('gallery.send')}
        style={styles.send}
      >
        <Icon name="send" size={20} color={colors.composerOnAccent} />
        <View style={styles.badge}>
          <Text style={styles.count}>{localDigits(count)}</Text>
        </View>
      </PressScale>
    </View>
  )
}

export type BarActionName = keyof typeof actionColors

const ACTIONS: readonly { name: BarActionName; icon: IconName; text: TextKey }[] = [
  { name: 'camera', icon: 'camera', text: 'gallery.camera' },
  { name: 'systemPicker', icon: 'image', text: 'gallery.systemPicker' },
  { name: 'file', icon: 'file', text: 'gallery.file' },
]

/** Other ways to a file, while nothing is chosen. */
export function ActionBar({ onPick }: { onPick: (name: BarActionName) => void }) {
  return (
    <View style={styles.actions}>
      {ACTIONS.map(({ name, icon, text }) => (
        <PressScale
          key={name}
          scaleTo={0.92}
          onPress={() => onPick(name)}
          accessibilityRole="button"
          accessibilityLabel={t(text)}
          style={styles.action}
        >
          <View style={[styles.circle, { backgroundColor: actionColors[name] }]}>
            <Icon name={icon} size={21} color={colors.textHeading} />
          </View>
          <AppText numberOfLines={1} maxFontSizeMultiplier={1.2} style={styles.label}>
            {t(text)}
          </AppText>
        </PressScale>
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  caption: { flexDirection: 'row', alignItems: 'flex-end', gap: 10, paddingHorizontal: 12 },
  field: {
    ...textStyles.field,
    flex: 1,
    minHeight: CIRCLE,
    maxHeight: 120,
    paddingHorizontal: 16,
    paddingVertical: 12,
    borderRadius: CIRCLE / 2,
    color: colors.textPrimary,
    backgroundColor: colors.bgTertiary,
  },
  send: {
    width: CIRCLE,
    height: CIRCLE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: CIRCLE / 2,
    backgroundColor: colors.accent,
  },
  badge: {
    position: 'absolute',
    top: -4,
    right: -4,
    minWidth: 20,
    height: 20,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 5,
    borderRadius: 10,
    borderWidth: 2,
    borderColor: colors.bgSecondary,
    backgroundColor: colors.indigo,
  },
  count: { ...textStyles.tiny, fontFamily: fonts.bold, color: colors.textHeading },
  actions: { flexDirection: 'row', justifyContent: 'space-evenly', paddingHorizontal: 12 },
  action: { flex: 1, alignItems: 'center', gap: 5 },
  circle: {
    width: CIRCLE,
    height: CIRCLE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: CIRCLE / 2,
  },
  label: { ...textStyles.hint, fontFamily: fonts.medium, color: colors.textSecondary },
})
