import { Pressable, StyleSheet, View } from 'react-native'
import type { ButtonComponent } from '@/core/protocol'
import { langDir } from '@/i18n/direction'
import { Icon } from '@/ui/Icon'
import { OneLine } from '@/ui/text/OneLine'
import { colors, fonts, textStyles } from '@/ui/theme'
import { openLink } from '@/web-pages/openLink'
import { botColors } from '../botColors'
import { BotText } from '../BotText'
import { SmallSpinner } from '../SmallSpinner'
import type { Presses } from '../usePress'
import { buttonStyle } from './componentRules'

interface ComponentButtonProps extends Presses {
  button: ButtonComponent
  usable: boolean
}

/** A button in a message: it tells its app, or opens an address. */
export function ComponentButton({ button, usable, busy, press }: ComponentButtonProps) {
  const { label, emoji, custom_id: id, url } = button
  const style = buttonStyle(button.style)
  const isLink = style === 'link'
  const isPlain = isLink || style === 'secondary'
  const color = isPlain ? colors.textPrimary : botColors.caption
  const disabled = !usable || button.disabled || (isLink ? !url : busy !== null)
  const act = () => {
    if (isLink) openLink(url ?? '')
    else if (id) void press(id)
  }
  return (
    <Pressable
      accessibilityRole={isLink && url ? 'link' : 'button'}
      accessibilityLabel={label ?? emoji}
      aria-busy={busy !== null && busy === id}
      disabled={disabled}
      hitSlop={3}
      onPress={act}
      style={({ pressed }) => [
        styles.button,
        isPlain ? styles.plain : { backgroundColor: botColors[style] },
        pressed && styles.pressed,
        disabled && styles.off,
      ]}
    >
      {busy !== null && busy === id ? (
        <SmallSpinner color={color} size={16} />
      ) : (
        emoji && <OneLine style={styles.emoji}>{emoji}</OneLine>
      )}
      {label && (
        <View style={styles.caption}>
          <BotText lines={1} fallback={langDir()} style={[styles.label, { color }]}>
            {label}
          </BotText>
        </View>
      )}
      {isLink && <Icon name="open-link" size={13} color={colors.textSecondary} />}
    </Pressable>
  )
}

const styles = StyleSheet.create({
  button: {
    maxWidth: '100%',
    minHeight: 34,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    paddingHorizontal: 13,
    borderRadius: 8,
  },
  plain: {
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: colors.border,
    backgroundColor: colors.bgTertiary,
  },
  pressed: { opacity: 0.8 },
  off: { opacity: 0.5 },
  emoji: { maxWidth: 48, color: colors.textPrimary, fontSize: 16 },
  caption: { flexShrink: 1, minWidth: 0 },
  label: { ...textStyles.note, fontFamily: fonts.bold },
})
