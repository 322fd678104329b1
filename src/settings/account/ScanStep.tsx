import { useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { dirStyle } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { links } from '@/platform/otherApps/links'
import { BusyButton } from '@/ui/BusyButton'
import { IconButton } from '@/ui/IconButton'
import { ErrorLine } from '@/ui/text/ErrorLine'
import { colors, textStyles } from '@/ui/theme'
import { toast } from '@/ui/toast/toast'
import { Card } from '../kit/Card'
import { Label } from '../kit/Label'
import {
  CODE_LENGTH,
  CodeInput,
  copySecret,
  Stack,
  type StepProps,
  StepText,
  WordsText,
} from './TwoFactorParts'
import { groupKey, type TwoFactorStep } from './twoFactorRules'

/** The key goes into the authenticator, and its first code proves that it did. */
export function ScanStep({ flow, step }: StepProps & { step: TwoFactorStep & { kind: 'scan' } }) {
  const [code, setCode] = useState('')
  const isWhole = code.length === CODE_LENGTH
  const go = () => {
    if (isWhole) flow.enable(code)
  }
  const openApp = () => links.open(step.uri).catch(() => toast(t('twofa.noApp')))
  return (
    <>
      <Card padded>
        <Stack>
          {step.expired && <WordsText warns>{t('twofa.setupExpired')}</WordsText>}
          <StepText n={1}>{t('twofa.step1')}</StepText>
          <StepText n={2}>{t('twofa.step2Phone')}</StepText>
          <BusyButton look="quiet" label={t('twofa.openApp')} onPress={() => void openApp()} />
          <Label>{t('twofa.key')}</Label>
          <View style={styles.key}>
            <Text selectable style={[styles.keyText, dirStyle('ltr')]}>
              {groupKey(step.secret)}
            </Text>
            <IconButton
              icon="copy"
              label={t('twofa.copyKey')}
              size={19}
              color={colors.accent}
              onPress={() => void copySecret(step.secret)}
            />
          </View>
          <StepText n={3}>{t('twofa.step3')}</StepText>
          <Label>{t('twofa.code')}</Label>
          <CodeInput value={code} flow={flow} onChange={setCode} onGo={go} />
          <ErrorLine text={flow.error} />
        </Stack>
      </Card>
      <BusyButton label={t('twofa.turnOn')} busy={flow.busy} disabled={!isWhole} onPress={go} />
    </>
  )
}

const styles = StyleSheet.create({
  key: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    padding: 12,
    borderRadius: 12,
    backgroundColor: colors.bgPrimary,
  },
  keyText: {
    ...textStyles.label,
    flex: 1,
    color: colors.textPrimary,
    letterSpacing: 1,
  },
})
