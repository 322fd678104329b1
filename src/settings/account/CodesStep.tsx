import { useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { dirStyle } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { BusyButton } from '@/ui/BusyButton'
import { Icon } from '@/ui/Icon'
import { colors, fonts, lineGrowth, textStyles } from '@/ui/theme'
import { toast } from '@/ui/toast/toast'
import { Card } from '../kit/Card'
import { copySecret, Hero, Stack, type StepProps, WordsText } from './TwoFactorParts'
import type { TwoFactorStep } from './twoFactorRules'

/** The codes are shown once; whoever loses them and the phone loses the account. */
export function CodesStep({ flow, step }: StepProps & { step: TwoFactorStep & { kind: 'codes' } }) {
  const [isCopied, setCopied] = useState(false)
  const done = () => {
    flow.enter({ kind: 'status' })
    toast(t(step.done))
  }
  return (
    <>
      <Hero icon={<Icon name="key" size={40} color={colors.accent} />} title={t('twofa.codesTitle')} />
      <Card padded>
        <Stack>
          <WordsText>{t('twofa.codesIntro')}</WordsText>
          <View style={styles.codes}>
            {step.codes.map((code) => (
              <Text
                key={code}
                selectable
                numberOfLines={1}
                adjustsFontSizeToFit
                maxFontSizeMultiplier={lineGrowth}
                style={[styles.code, dirStyle('ltr')]}
              >
                {code}
              </Text>
            ))}
          </View>
          <WordsText warns>{t('twofa.codesWarning')}</WordsText>
          <BusyButton
            look="quiet"
            label={t('twofa.copyCodes')}
            onPress={() => void copySecret(step.codes.join('\n')).then((isDone) => isDone && setCopied(true))}
          />
          {!isCopied && <WordsText>{t('twofa.codesSaveFirst')}</WordsText>}
        </Stack>
      </Card>
      <BusyButton label={t('twofa.codesSaved')} disabled={!isCopied} onPress={done} />
    </>
  )
}

const styles = StyleSheet.create({
  codes: { flexDirection: 'row', flexWrap: 'wrap', rowGap: 10 },
  code: {
    ...textStyles.heading,
    fontFamily: fonts.medium,
    width: '50%',
    color: colors.textPrimary,
    textAlign: 'center',
  },
})
