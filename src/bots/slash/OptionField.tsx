import { memo, useEffect, useRef } from 'react'
import { Pressable, StyleSheet, Text, TextInput, View } from 'react-native'
import type { AppOption } from '@/core/protocol'
import { firstCharacters } from '@/core/textCut'
import { dirStyle, fieldDir, writtenDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { AppText } from '@/ui/text/AppText'
import { readingSide, textAt } from '@/ui/text/textAt'
import { colors, fonts, textStyles } from '@/ui/theme'
import { BotText } from '../BotText'
import { fieldLook } from './fieldLook'
import type { Picks } from './optionPicks'
import { type FormValue, latinDigits, OPTION_TEXT_MAX } from './optionRules'
import { SelectField } from './SelectField'

/** Numbers and ids. */
const SHORT_MAX = 40
const NAME_MAX = 80

interface OptionFieldProps {
  option: AppOption
  value: FormValue | undefined
  picks: Picks | null
  bad: boolean
  /** It is the first to be written in. */
  first: boolean
  onChange: (name: string, value: FormValue | undefined) => void
  onSubmit: () => void
}

/** One option of a command, with the field that fits its kind. */
export const OptionField = memo(function OptionField(props: OptionFieldProps) {
  const { option, value, picks, bad, onChange } = props
  const { name, description, required, type } = option
  const change = (next: FormValue | undefined) => onChange(name, next)
  return (
    <View style={styles.field}>
      <Text numberOfLines={2} style={[styles.name, textAt(readingSide(), writtenDir(name))]}>
        {firstCharacters(name, NAME_MAX)}
        {required && <Text style={styles.star}> *</Text>}
      </Text>
      {description && (
        <BotText lines={2} side={readingSide()} style={styles.about}>
          {description}
        </BotText>
      )}
      {picks ? (
        <SelectField option={option} value={value} picks={picks} bad={bad} onChange={change} />
      ) : type === 'boolean' ? (
        <YesOrNo name={name} value={value} bad={bad} onChange={change} />
      ) : (
        <TypedField {...props} />
      )}
    </View>
  )
})

function TypedField({ option, value, bad, first, onChange, onSubmit }: OptionFieldProps) {
  const { name, type, maxLength } = option
  const text = value === undefined ? '' : String(value)
  const isNumber = type === 'integer' || type === 'number'
  const most = type === 'string' ? maxLength || OPTION_TEXT_MAX : SHORT_MAX
  const field = useRef<TextInput>(null)
  useEffect(() => {
    if (bad) field.current?.focus()
  }, [bad])
  return (
    <TextInput
      ref={field}
      value={text}
      onChangeText={(typed) => onChange(name, firstCharacters(isNumber ? latinDigits(typed) : typed, most))}
      onSubmitEditing={onSubmit}
      autoFocus={first}
      accessibilityLabel={name}
      aria-invalid={bad}
      // Unlike the input modes of numbers it has a minus.
      keyboardType={isNumber ? 'numeric' : 'default'}
      autoCorrect={false}
      returnKeyType="send"
      blurOnSubmit={false}
      cursorColor={colors.accent}
      style={[styles.input, dirStyle(isNumber ? 'ltr' : fieldDir(text)), bad && fieldLook.bad]}
    />
  )
}

interface YesOrNoProps {
  name: string
  value: FormValue | undefined
  bad: boolean
  onChange: (value: boolean | undefined) => void
}

const YesOrNo = ({ name, value, bad, onChange }: YesOrNoProps) => (
  <View role="radiogroup" aria-label={name} style={[styles.chips, bad && styles.badChips]}>
    {([true, false] as const).map((choice) => {
      const isChosen = value === choice
      return (
        <Pressable
          key={String(choice)}
          role="radio"
          aria-checked={isChosen}
          onPress={() => onChange(isChosen ? undefined : choice)}
          style={[styles.chip, isChosen && styles.chosen]}
        >
          <AppText style={[styles.chipText, isChosen && styles.chosenText]}>
            {t(choice ? 'apps.yes' : 'apps.no')}
          </AppText>
        </Pressable>
      )
    })}
  </View>
)

const styles = StyleSheet.create({
  field: { gap: 4 },
  name: { ...textStyles.note, fontFamily: fonts.semibold, color: colors.textPrimary },
  star: { color: colors.danger },
  about: { ...textStyles.hint, color: colors.textMuted },
  input: {
    ...textStyles.field,
    height: 40,
    paddingVertical: 0,
    paddingHorizontal: 12,
    borderRadius: 8,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: colors.border,
    backgroundColor: colors.bgTertiary,
    color: colors.textPrimary,
  },
  chips: { flexDirection: 'row', gap: 8, borderRadius: 10 },
  badChips: { borderWidth: 1, borderColor: colors.danger, padding: 3 },
  chip: {
    flex: 1,
    height: 36,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 8,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: colors.border,
    backgroundColor: colors.bgTertiary,
  },
  chosen: { borderColor: colors.accent, backgroundColor: colors.accentSoft },
  chipText: { ...textStyles.note, fontFamily: fonts.medium, color: colors.textSecondary },
  chosenText: { color: colors.accent },
})
