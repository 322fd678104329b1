import { useRef } from 'react'
import { Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import { langDir } from '@/i18n/direction'
import { Icon } from '@/ui/Icon'
import { measureAnchor } from '@/ui/popover/anchor'
import type { PopoverAnchor } from '@/ui/popover/popoverPlacement'
import { colors, fonts, textStyles } from '@/ui/theme'
import { BotText } from './BotText'
import { SmallSpinner } from './SmallSpinner'

export const PICKER_WIDTH = 280

interface PickerBoxProps {
  caption: string
  /** What is spoken; the caption when left out. */
  label?: string
  /** The caption only asks for a pick. */
  isEmpty: boolean
  busy?: boolean
  disabled?: boolean
  onOpen: (anchor: PopoverAnchor) => void
  style?: StyleProp<ViewStyle>
}

/** Shows what is picked, and opens its menu. */
export function PickerBox({
  caption,
  label = caption,
  isEmpty,
  busy,
  disabled,
  onOpen,
  style,
}: PickerBoxProps) {
  const box = useRef<View>(null)
  const open = async () => {
    const anchor = await measureAnchor(box.current)
    if (anchor) onOpen(anchor)
  }
  return (
    <Pressable
      ref={box}
      accessibilityRole="button"
      accessibilityLabel={label}
      aria-busy={busy}
      aria-haspopup="menu"
      disabled={disabled}
      onPress={() => void open()}
      style={({ pressed }) => [styles.box, pressed && styles.pressed, style]}
    >
      <View style={styles.caption}>
        <BotText lines={1} fallback={langDir()} style={[styles.text, isEmpty && styles.empty]}>
          {caption}
        </BotText>
      </View>
      {busy ? (
        <SmallSpinner color={colors.textMuted} />
      ) : (
        <Icon name="chevron-down" size={15} color={colors.textMuted} />
      )}
    </Pressable>
  )
}

const styles = StyleSheet.create({
  box: {
    minHeight: 40,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 12,
    borderRadius: 8,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: colors.border,
    backgroundColor: colors.bgTertiary,
  },
  pressed: { opacity: 0.8 },
  caption: { flex: 1, minWidth: 0 },
  text: { ...textStyles.note, fontFamily: fonts.medium, color: colors.textPrimary },
  empty: { color: colors.textMuted },
})
