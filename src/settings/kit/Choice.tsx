import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { haptic } from '@/ui/haptics'
import { PressScale } from '@/ui/motion/PressScale'
import { AppText } from '@/ui/text/AppText'
import { Highlight } from '@/ui/text/Highlight'
import { readingRow } from '@/ui/text/readingRow'
import { colors, fonts, textStyles } from '@/ui/theme'

export interface ChoiceOption<Value extends string | number> {
  value: Value
  label: string
  icon?: ReactNode
  desc?: string
}

interface ChoiceProps<Value extends string | number> {
  /** For screen readers: what is chosen here. */
  label: string
  value: Value
  options: readonly ChoiceOption<Value>[]
  onChange: (value: Value) => void
}

/** One of a few, side by side. */
export function Choice<Value extends string | number>({
  label,
  value,
  options,
  onChange,
}: ChoiceProps<Value>) {
  const press = (picked: Value) => {
    if (picked !== value) haptic('select')
    onChange(picked)
  }
  return (
    <View accessibilityRole="radiogroup" accessibilityLabel={label} style={[styles.options, readingRow()]}>
      {options.map((option) => {
        const isSet = option.value === value
        return (
          <PressScale
            key={String(option.value)}
            accessibilityRole="radio"
            aria-checked={isSet}
            scaleTo={0.97}
            onPress={() => press(option.value)}
            style={({ pressed }) => [styles.option, pressed && !isSet && styles.pressed]}
          >
            <Highlight on={isSet} color={colors.bgActive} radius={12} style={styles.outline} />
            {option.icon != null && <View style={styles.icon}>{option.icon}</View>}
            <AppText numberOfLines={2} style={[styles.label, isSet && styles.set]}>
              {option.label}
            </AppText>
            {option.desc !== undefined && <AppText style={styles.desc}>{option.desc}</AppText>}
          </PressScale>
        )
      })}
    </View>
  )
}

const styles = StyleSheet.create({
  options: { gap: 8 },
  option: {
    flex: 1,
    minWidth: 0,
    minHeight: 44,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    paddingHorizontal: 3,
    paddingVertical: 10,
    borderRadius: 12,
    backgroundColor: colors.bgTertiary,
  },
  pressed: { backgroundColor: colors.bgHover },
  outline: { borderWidth: 1, borderColor: colors.accent },
  icon: { height: 18, justifyContent: 'center' },
  label: { ...textStyles.note, fontFamily: fonts.medium, color: colors.textSecondary, textAlign: 'center' },
  set: { color: colors.textHeading },
  desc: { ...textStyles.hint, color: colors.textMuted, textAlign: 'center' },
})
