import { StyleSheet, Text, View } from 'react-native'
import { writtenDir } from '@/i18n/direction'
import { Icon } from '@/ui/Icon'
import { Sheet } from '@/ui/layers/Sheet'
import { PopBadge } from '@/ui/motion/PopBadge'
import { PressRow } from '@/ui/PressRow'
import { AppText } from '@/ui/text/AppText'
import { readingRow } from '@/ui/text/readingRow'
import { readingSide, textAt } from '@/ui/text/textAt'
import { colors, textStyles } from '@/ui/theme'
import { Dot } from './Dot'

export interface SheetChoice<Value> {
  value: Value
  label: string
  hint?: string
  /** Of a dot before the label. */
  color?: string
}

interface ChoiceSheetProps<Value> {
  visible: boolean
  title: string
  description: string
  choices: readonly SheetChoice<Value>[]
  value: Value
  onPick: (value: Value) => void
  onClose: () => void
  onClosed?: () => void
}

/** One of a few values, picked from the bottom edge. */
export function ChoiceSheet<Value extends string>(props: ChoiceSheetProps<Value>) {
  const { visible, title, description, choices, value, onPick, onClose, onClosed } = props
  // A label in the other language stays in line with the rest.
  const side = readingSide()
  return (
    <Sheet visible={visible} onClose={onClose} onClosed={onClosed}>
      <AppText accessibilityRole="header" style={styles.title}>
        {title}
      </AppText>
      <AppText style={styles.description}>{description}</AppText>
      <View accessibilityRole="radiogroup" accessibilityLabel={title}>
        {choices.map((choice) => (
          <PressRow
            key={choice.value}
            accessibilityRole="radio"
            aria-checked={choice.value === value}
            onPress={() => onPick(choice.value)}
            style={[styles.choice, readingRow()]}
          >
            {choice.color !== undefined && <Dot color={choice.color} />}
            <View style={styles.texts}>
              <Text style={[styles.label, textAt(side, writtenDir(choice.label))]}>{choice.label}</Text>
              {choice.hint !== undefined && <AppText style={styles.hint}>{choice.hint}</AppText>}
            </View>
            <PopBadge visible={choice.value === value} value={null}>
              <Icon name="check" size={20} color={colors.accent} />
            </PopBadge>
          </PressRow>
        ))}
      </View>
    </Sheet>
  )
}

const styles = StyleSheet.create({
  title: { ...textStyles.title, paddingHorizontal: 12, color: colors.textHeading },
  description: {
    ...textStyles.note,
    paddingHorizontal: 12,
    paddingTop: 4,
    paddingBottom: 10,
    color: colors.textMuted,
  },
  choice: {
    alignItems: 'center',
    gap: 12,
    minHeight: 50,
    paddingHorizontal: 12,
    paddingVertical: 9,
    borderRadius: 12,
    overflow: 'hidden',
  },
  texts: { flex: 1, minWidth: 0, gap: 2 },
  label: { ...textStyles.label, color: colors.textPrimary },
  hint: { ...textStyles.note, color: colors.textMuted },
})
