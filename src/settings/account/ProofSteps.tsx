import { useState } from 'react'
import { t } from '@/i18n/text'
import { BusyButton } from '@/ui/BusyButton'
import { ErrorLine } from '@/ui/text/ErrorLine'
import { Card } from '../kit/Card'
import { FormInput } from '../kit/FormInput'
import { Label } from '../kit/Label'
import { LinkButton } from '../kit/LinkButton'
import { PasswordField } from '../kit/PasswordField'
import { CODE_LENGTH, CodeInput, Stack, type StepProps, WordsText } from './TwoFactorParts'
import { cleanRecovery, recoveryUsable } from './twoFactorRules'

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
        editable={!flow.busy}
        placeholder="••••••••"
        accessibilityLabel={t('twofa.password')}
      />
    </>
  )
}

/** Before a key is handed out. */
export function PasswordStep({ flow }: StepProps) {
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
      <BusyButton label={t('twofa.continue')} busy={flow.busy} disabled={!password} onPress={go} />
    </>
  )
}

/** Before new recovery codes, or the end of it all. */
export function ProofStep({ flow, kind }: StepProps & { kind: 'renew' | 'disable' }) {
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
            <CodeInput value={code} flow={flow} onChange={setCode} onGo={go} />
          ) : (
            <FormInput
              direction="ltr"
              value={recovery}
              onChangeText={(text) => {
                setRecovery(cleanRecovery(text))
                flow.clearError()
              }}
              editable={!flow.busy}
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
        busy={flow.busy}
        disabled={!isProven || (isOff && !password)}
        onPress={go}
      />
    </>
  )
}
