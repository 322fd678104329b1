import { ActivityIndicator } from 'react-native'
import { t } from '@/i18n/text'
import { BusyButton } from '@/ui/BusyButton'
import { Icon } from '@/ui/Icon'
import { LoadFailed } from '@/ui/LoadFailed'
import { ErrorLine } from '@/ui/text/ErrorLine'
import { colors } from '@/ui/theme'
import { Card } from '../kit/Card'
import { SettingsPage } from '../kit/SettingsPage'
import { CodesStep } from './CodesStep'
import { PasswordStep, ProofStep } from './ProofSteps'
import { ScanStep } from './ScanStep'
import { Hero, Stack, type StepProps, WordsText } from './TwoFactorParts'
import { useTwoFactor } from './useTwoFactor'

function StatusStep({ flow }: StepProps) {
  const { status, busy, error, retry, enter, setup } = flow
  if (status === null || status === 'failed') {
    return (
      <Card padded>
        {status === 'failed' ? (
          <LoadFailed text={t('sec.loadFailed')} onRetry={retry} />
        ) : (
          <ActivityIndicator color={colors.accent} />
        )}
      </Card>
    )
  }
  const { enabled, available, recoveryCodesLeft } = status
  return (
    <>
      <Hero
        icon={
          <Icon
            name={enabled ? 'shield-check' : 'shield-off'}
            size={44}
            color={enabled ? colors.accent : colors.textMuted}
          />
        }
        title={t(enabled ? 'twofa.isOn' : 'twofa.isOff')}
      >
        {enabled && <WordsText>{t('twofa.codesLeft', { n: recoveryCodesLeft })}</WordsText>}
      </Hero>
      <Card padded>
        <Stack>
          <WordsText>{t(enabled ? 'twofa.desc' : 'twofa.setupIntro')}</WordsText>
          {!enabled && !available && <WordsText warns>{t('twofa.unavailable')}</WordsText>}
          <ErrorLine text={error} />
        </Stack>
      </Card>
      {enabled && (
        <>
          <BusyButton
            look="quiet"
            label={t('twofa.newCodes')}
            disabled={busy}
            onPress={() => enter({ kind: 'renew' })}
          />
          <BusyButton look="danger" label={t('twofa.turnOff')} onPress={() => enter({ kind: 'disable' })} />
        </>
      )}
      {!enabled && available && <BusyButton label={t('twofa.turnOn')} busy={busy} onPress={() => setup()} />}
    </>
  )
}

function Step({ flow }: StepProps) {
  const { step } = flow
  switch (step.kind) {
    case 'status':
      return <StatusStep flow={flow} />
    case 'password':
      return <PasswordStep flow={flow} />
    case 'scan':
      // A new key wants a new code.
      return <ScanStep key={step.secret} flow={flow} step={step} />
    case 'codes':
      return <CodesStep flow={flow} step={step} />
    default:
      return <ProofStep key={step.kind} flow={flow} kind={step.kind} />
  }
}

export function TwoFactorScreen() {
  const flow = useTwoFactor()
  const { step, enter } = flow
  const isInside = step.kind !== 'status' && step.kind !== 'codes'
  return (
    <SettingsPage title={t('twofa.title')} onBack={isInside ? () => enter({ kind: 'status' }) : undefined}>
      <Step flow={flow} />
    </SettingsPage>
  )
}
