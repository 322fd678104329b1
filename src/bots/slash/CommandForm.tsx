import { useEffect, useRef } from 'react'
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native'
import { optionErrorKey } from '@/i18n/codeTexts'
import { t } from '@/i18n/text'
import { BusyButton } from '@/ui/BusyButton'
import { IconButton } from '@/ui/IconButton'
import { AppText } from '@/ui/text/AppText'
import { readingSide } from '@/ui/text/textAt'
import { colors, fonts, textStyles } from '@/ui/theme'
import { useBackWhile } from '@/ui/useBackWhile'
import { BotFace } from '../BotFace'
import { shownText } from '../botFields'
import { BotText } from '../BotText'
import { OptionField } from './OptionField'
import { useOptionPicks } from './optionPicks'
import { PaletteFrame } from './PaletteFrame'
import type { SlashController } from './slashController'
import type { CommandFormState } from './slashState'

const TYPED = ['string', 'integer', 'number']

interface CommandFormProps {
  slash: SlashController
  form: CommandFormState
}

/** Asks for the options of an app's command, and runs it. */
export function CommandForm({ slash, form }: CommandFormProps) {
  const { cmd, values, error, busy } = form
  const { options = [], description } = cmd
  const { height } = useWindowDimensions()
  const picksOf = useOptionPicks(slash.serverId, cmd)
  useBackWhile(true, slash.closeForm)
  const first = options.find(({ type, choices }) => TYPED.includes(type) && !choices?.length)
  const wrong = options.find(({ name }) => name === error?.option)

  const scroller = useRef<ScrollView>(null)
  const places = useRef(new Map<string, number>())
  useEffect(() => {
    const y = places.current.get(error?.option ?? '')
    if (y !== undefined) scroller.current?.scrollTo({ y })
  }, [error])

  return (
    <PaletteFrame testID="command-form">
      <FormHead form={form} onClose={slash.closeForm} />
      <ScrollView
        ref={scroller}
        keyboardShouldPersistTaps="handled"
        style={{ flexShrink: 1, maxHeight: Math.min(360, Math.round(height * 0.42)) }}
        contentContainerStyle={styles.fields}
      >
        {description && (
          <BotText side={readingSide()} style={styles.about}>
            {description}
          </BotText>
        )}
        {options.map((option) => (
          <View
            key={option.name}
            onLayout={({ nativeEvent }) => places.current.set(option.name, nativeEvent.layout.y)}
          >
            <OptionField
              option={option}
              value={values.get(option.name)}
              picks={picksOf(option)}
              bad={option === wrong}
              first={option === first}
              onChange={slash.setValue}
              onSubmit={slash.submitForm}
            />
          </View>
        ))}
      </ScrollView>
      {wrong && (
        <AppText accessibilityRole="alert" style={styles.error}>
          {t(optionErrorKey(error?.error ?? ''), { name: shownText(wrong.name) })}
        </AppText>
      )}
      <View style={styles.foot}>
        <BusyButton
          look="quiet"
          label={t('common.cancel')}
          onPress={slash.closeForm}
          style={styles.button}
          labelStyle={styles.buttonText}
        />
        <BusyButton
          label={t('apps.run')}
          busy={busy}
          onPress={slash.submitForm}
          style={styles.button}
          labelStyle={styles.buttonText}
        />
      </View>
    </PaletteFrame>
  )
}

const FormHead = ({ form: { app, cmd }, onClose }: { form: CommandFormState; onClose: () => void }) => (
  <View style={styles.head}>
    <BotFace avatar={app.avatar} />
    <View style={styles.names}>
      <BotText lines={1} side="left" style={styles.command}>{`/${cmd.name}`}</BotText>
      <BotText lines={1} side="left" style={styles.about}>
        {app.name}
      </BotText>
    </View>
    <IconButton
      icon="close"
      label={t('bots.closeForm')}
      size={18}
      color={colors.textMuted}
      onPress={onClose}
    />
  </View>
)

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: 10, paddingHorizontal: 12, paddingVertical: 8 },
  names: { flex: 1, minWidth: 0 },
  command: { ...textStyles.body, fontFamily: fonts.bold, color: colors.textHeading },
  about: { ...textStyles.hint, color: colors.textMuted },
  fields: { gap: 12, paddingHorizontal: 12, paddingBottom: 8 },
  error: {
    ...textStyles.note,
    fontFamily: fonts.medium,
    paddingHorizontal: 12,
    paddingVertical: 4,
    color: colors.danger,
  },
  foot: { flexDirection: 'row', justifyContent: 'flex-end', gap: 8, padding: 10 },
  button: { minWidth: 84, minHeight: 38, borderRadius: 10 },
  buttonText: { fontSize: textStyles.note.fontSize },
})
