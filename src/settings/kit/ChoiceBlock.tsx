import { StyleSheet, View } from 'react-native'
import { t, type TextKey } from '@/i18n/text'
import { AppText } from '@/ui/text/AppText'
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
      <AppText style={styles.title}>{title}</AppText>
      {desc !== undefined && <AppText style={styles.desc}>{desc}</AppText>}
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
