import { StyleSheet, Text, View } from 'react-native'
import { dirStyle, langDir } from '@/i18n/direction'
import { t, type TextKey } from '@/i18n/text'
import { colors, textStyles } from '@/ui/theme'
import { Choice } from './Choice'

interface ChoiceBlockProps<Value extends string> {
  title: string
  desc?: string
  value: Value
  options: readonly { value: Value; label: TextKey }[]
  onChange: (value: Value) => void
  last?: boolean
}

/** A choice inside a card, with its question over it. */
export function ChoiceBlock<Value extends string>(props: ChoiceBlockProps<Value>) {
  const { title, desc, value, options, onChange, last = false } = props
  return (
    <View style={[styles.block, !last && styles.line]}>
      <Text style={[styles.title, dirStyle(langDir())]}>{title}</Text>
      {desc !== undefined && <Text style={[styles.desc, dirStyle(langDir())]}>{desc}</Text>}
      <Choice
        label={title}
        value={value}
        options={options.map((option) => ({ value: option.value, label: t(option.label) }))}
        onChange={onChange}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  block: { gap: 6, padding: 14 },
  line: { borderBottomWidth: StyleSheet.hairlineWidth, borderBottomColor: colors.border },
  title: { ...textStyles.label, color: colors.textPrimary },
  desc: { ...textStyles.note, marginBottom: 4, color: colors.textMuted },
})
