import { useState } from 'react'
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native'
import { dirStyle, langDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { clipboard } from '@/platform/clipboard'
import { links } from '@/platform/links'
import { Icon } from '@/ui/Icon'
import { PressScale } from '@/ui/PressScale'
import { colors, fonts } from '@/ui/theme'
import { toast } from '@/ui/toast'
import { BusyButton } from '@/ui/BusyButton'
import { Card } from '../kit/Card'
import { FormInput } from '../kit/FormInput'
import { LinkButton } from '../kit/LinkButton'
import { PasswordField } from '../kit/PasswordField'
import { SettingsPage } from '../kit/SettingsPage'
import { CODE_LENGTH, CodeInput, ErrorLine, Label, Stack, StepText, WordsText } from './TwoFactorParts'
import { cleanRecovery, groupKey, recoveryUsable, type TwoFactorStep } from './twoFactorRules'
import { type TwoFactorFlow, useTwoFactor } from './useTwoFactor'

interface StepProps {
  flow: TwoFactorFlow
}

async function copy(text: string): Promise<boolean> {
  const isDone = await clipboard.copy(text).then(
    () => true,
    () => false,
  )
  toast(t(isDone ? 'twofa.copied' : 'twofa.failed'))
  return isDone
}

function StatusStep({ flow }: StepProps) {
  const { status, isBusy, error, enter, setup } = flow
  if (!status || status === 'failed') return null
  const { enabled, available, recoveryCodesLeft } = status
  return (
    <>
      <View style={styles.hero}>
        <Icon
          name={enabled ? 'shield-check' : 'shield-off'}
          size={44}
          color={enabled ? colors.accent : colors.textMuted}
        />
        <Text style={[styles.title, dirStyle(langDir())]}>{t(enabled ? 'twofa.isOn' : 'twofa.isOff')}</Text>
        {enabled && <WordsText>{t('twofa.codesLeft', { n: recoveryCodesLeft })}</WordsText>}
      </View>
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
            disabled={isBusy}
            onPress={() => enter({ kind: 'renew' })}
          />
          <BusyButton look="danger" label={t('twofa.turnOff')} onPress={() => enter({ kind: 'disable' })} />
        </>
      )}
      {!enabled && available && (
        <BusyButton label={t('twofa.turnOn')} busy={isBusy} onPress={() => setup()} />
      )}
    </>
  )
}

interface ProofProps extends StepProps {
  value: string
  onChange: (text: string) => void
  onGo?: () => void
}

function CurrentPassword({ flow, value, onChange, onGo }: ProofProps) {
  return (
    <>
      <Label>{t('twofa.password')}</Label>
      <PasswordField
        value={value}
        onChangeText={(text) => {
          onChange(text)
          flow.clearError()
        }}
        onSubmitEditing={onGo}
        returnKeyType={onGo ? 'go' : 'next'}
        editable={!flow.isBusy}
        placeholder="••••••••"
        accessibilityLabel={t('twofa.password')}
      />
    </>
  )
}

function PasswordStep({ flow }: StepProps) {
  const [password, setPassword] = useState('')
  const go = () => {
    if (password) flow.setup(password)
  }
  return (
    <>
      <Card padded>
        <Stack>
          <WordsText>{t('twofa.passwordWhy')}</WordsText>
          <CurrentPassword flow={flow} value={password} onChange={setPassword} onGo={go} />
          <ErrorLine text={flow.error} />
        </Stack>
      </Card>
      <BusyButton label={t('twofa.continue')} busy={flow.isBusy} disabled={!password} onPress={go} />
    </>
  )
}

function ScanStep({ flow, step }: StepProps & { step: TwoFactorStep & { kind: 'scan' } }) {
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
            <Text selectable style={styles.keyText}>
              {groupKey(step.secret)}
            </Text>
            <PressScale
              accessibilityRole="button"
              accessibilityLabel={t('twofa.copyKey')}
              hitSlop={8}
              onPress={() => void copy(step.secret)}
            >
              <Icon name="copy" size={19} color={colors.accent} />
            </PressScale>
          </View>
          <StepText n={3}>{t('twofa.step3')}</StepText>
          <Label>{t('twofa.code')}</Label>
          <CodeInput
            value={code}
            busy={flow.isBusy}
            onChange={(next) => {
              setCode(next)
              flow.clearError()
            }}
            onGo={go}
          />
          <ErrorLine text={flow.error} />
        </Stack>
      </Card>
      <BusyButton label={t('twofa.turnOn')} busy={flow.isBusy} disabled={!isWhole} onPress={go} />
    </>
  )
}

/** The codes are shown once; whoever loses them and the phone loses the account. */
function CodesStep({ flow, step }: StepProps & { step: TwoFactorStep & { kind: 'codes' } }) {
  const [isCopied, setCopied] = useState(false)
  const done = () => {
    flow.enter({ kind: 'status' })
    toast(t(step.done))
  }
  return (
    <>
      <View style={styles.hero}>
        <Icon name="key" size={40} color={colors.accent} />
        <Text style={[styles.title, dirStyle(langDir())]}>{t('twofa.codesTitle')}</Text>
      </View>
      <Card padded>
        <Stack>
          <WordsText>{t('twofa.codesIntro')}</WordsText>
          <View style={styles.codes}>
            {step.codes.map((code) => (
              <Text key={code} selectable style={styles.code}>
                {code}
              </Text>
            ))}
          </View>
          <WordsText warns>{t('twofa.codesWarning')}</WordsText>
          <BusyButton
            look="quiet"
            label={t('twofa.copyCodes')}
            onPress={() => void copy(step.codes.join('\n')).then((isDone) => isDone && setCopied(true))}
          />
          {!isCopied && <WordsText>{t('twofa.codesSaveFirst')}</WordsText>}
        </Stack>
      </Card>
      <BusyButton label={t('twofa.codesSaved')} disabled={!isCopied} onPress={done} />
    </>
  )
}

function ProofStep({ flow, kind }: StepProps & { kind: 'renew' | 'disable' }) {
  const isOff = kind === 'disable'
  const [password, setPassword] = useState('')
  const [code, setCode] = useState('')
  const [recovery, setRecovery] = useState<string | null>(null)
  const isProven = recovery === null ? code.length === CODE_LENGTH : recoveryUsable(recovery)
  const go = () => {
    if (!isProven) return
    if (!isOff) flow.renew(code)
    else flow.disable(password, recovery === null ? { code } : { recoveryCode: recovery })
  }
  const swap = () => {
    setRecovery(recovery === null ? '' : null)
    setCode('')
    flow.clearError()
  }
  return (
    <>
      <Card padded>
        <Stack>
          <WordsText>{t(isOff ? 'twofa.disableIntro' : 'twofa.recoveryIntro')}</WordsText>
          {isOff && <CurrentPassword flow={flow} value={password} onChange={setPassword} />}
          <Label>{t(recovery === null ? 'twofa.code' : 'twofa.recoveryCode')}</Label>
          {recovery === null ? (
            <CodeInput
              value={code}
              busy={flow.isBusy}
              onChange={(next) => {
                setCode(next)
                flow.clearError()
              }}
              onGo={go}
            />
          ) : (
            <FormInput
              direction="ltr"
              value={recovery}
              onChangeText={(text) => {
                setRecovery(cleanRecovery(text))
                flow.clearError()
              }}
              editable={!flow.isBusy}
              autoCapitalize="none"
              autoCorrect={false}
              autoComplete="off"
              placeholder="xxxx-xxxx"
              accessibilityLabel={t('twofa.recoveryCode')}
            />
          )}
          {isOff && (
            <LinkButton
              label={t(recovery === null ? 'twofa.useRecovery' : 'twofa.useAppCode')}
              onPress={swap}
            />
          )}
          <ErrorLine text={flow.error} />
        </Stack>
      </Card>
      <BusyButton
        look={isOff ? 'danger' : 'main'}
        label={t(isOff ? 'twofa.turnOff' : 'twofa.newCodes')}
        busy={flow.isBusy}
        disabled={!isProven || (isOff && !password)}
        onPress={go}
      />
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
  const { status, step, enter } = flow
  const isInside = step.kind !== 'status' && step.kind !== 'codes'
  return (
    <SettingsPage title={t('twofa.title')} onBack={isInside ? () => enter({ kind: 'status' }) : undefined}>
      {status === null || status === 'failed' ? (
        <Card padded>
          {status === 'failed' ? (
            <WordsText>{t('sec.loadFailed')}</WordsText>
          ) : (
            <ActivityIndicator color={colors.accent} />
          )}
        </Card>
      ) : (
        <Step flow={flow} />
      )}
    </SettingsPage>
  )
}

const styles = StyleSheet.create({
  hero: { alignItems: 'center', gap: 8, paddingVertical: 8 },
  title: { color: colors.textHeading, fontFamily: fonts.bold, fontSize: 19 },
  key: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    padding: 12,
    borderRadius: 12,
    backgroundColor: colors.bgPrimary,
  },
  keyText: {
    flex: 1,
    direction: 'ltr',
    color: colors.textPrimary,
    fontFamily: fonts.medium,
    fontSize: 15,
    lineHeight: 24,
    letterSpacing: 1,
  },
  codes: { flexDirection: 'row', flexWrap: 'wrap', rowGap: 10 },
  code: {
    width: '50%',
    direction: 'ltr',
    color: colors.textPrimary,
    fontFamily: fonts.medium,
    fontSize: 16,
    textAlign: 'center',
  },
})
