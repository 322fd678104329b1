import { useState } from 'react'
import { AuthButton, AuthLink } from '@/auth/AuthButton'
import { authColors } from '@/auth/authColors'
import { AuthError } from '@/auth/AuthError'
import { AuthNote } from '@/auth/AuthNote'
import { AuthRow } from '@/auth/AuthRow'
import { askForCode } from '@/auth/flow/codeRequests'
import { type FlowKit, type StageHead, useFlowBusy, useStageExit, useStageHead } from '@/auth/flow/flowKit'
import { SentCodeForm } from '@/auth/flow/SentCodeForm'
import { IdentifierInput } from '@/auth/IdentifierInput'
import { readChannels } from '@/auth/signInRules'
import type { CodeChannel, LoginChallenge } from '@/core/protocol'
import { api } from '@/core/service/api'
import { isolateLtr } from '@/i18n/direction'
import { t, type TextKey } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import type { IconName } from '@/ui/iconPaths'
import { requestCode } from './requestCode'

interface CodeLoginProps {
  /** The code stands in for a forgotten password, of which a new one may be chosen. */
  forgot: boolean
  initial: string
  kit: FlowKit
  onHead: (head: StageHead) => void
  onExit: () => void
}

const CHANNELS: Readonly<Record<CodeChannel, { icon: IconName; sent: TextKey; send: TextKey }>> = {
  sms: { icon: 'device', sent: 'auth.codeSentSms', send: 'auth.sendViaSms' },
  email: { icon: 'mail', sent: 'auth.codeSentEmail', send: 'auth.sendViaEmail' },
  app: { icon: 'chat', sent: 'auth.codeSentApp', send: 'auth.sendViaApp' },
}

function headOf(forgot: boolean, hold: boolean): StageHead {
  if (forgot) return { title: t('auth.forgotTitle'), sub: t('auth.forgotSub'), hold }
  if (hold) return { title: t('auth.codeTitlePhone'), hold }
  return { title: t('auth.codeTitle'), sub: t('auth.codeSub') }
}

/** Signs in with a one-time code in place of a password. */
export function CodeLogin({ forgot, initial, kit, onHead, onExit }: CodeLoginProps) {
  const [identifier, setIdentifier] = useState(initial)
  const [challenge, setChallenge] = useState<LoginChallenge | null>(null)
  useStageHead(onHead, headOf(forgot, challenge !== null))

  async function send(via?: CodeChannel): Promise<LoginChallenge> {
    const name = identifier.trim()
    const sent = await askForCode(`login ${name}`, () => requestCode(name, { forgot, via }))
    if (kit.mounted()) setChallenge(sent)
    return sent
  }

  const back = useStageExit(kit, () => (challenge ? setChallenge(null) : onExit()))

  if (!challenge)
    return (
      <IdentifierStep
        forgot={forgot}
        identifier={identifier}
        onIdentifier={setIdentifier}
        kit={kit}
        send={() => send()}
        onExit={back}
      />
    )

  const { challengeId, via, to, others } = challenge
  const { icon, sent } = CHANNELS[via] ?? CHANNELS.app
  return (
    <SentCodeForm
      kit={kit}
      opts={{ forgot }}
      challenge={challenge}
      sms={via === 'sms'}
      onCode={async (code) => kit.finish(await api.codeVerify(challengeId, code), { forgot })}
      onResend={() => send(via)}
      others={readChannels(others)
        .filter((other) => other !== via)
        .map((other) => ({ label: t(CHANNELS[other].send), send: () => send(other) }))}
      back={{ label: t('auth.otherAccount'), onPress: back }}
    >
      <AuthNote tone="green" icon={icon} text={t(sent, { to: isolateLtr(to) })} />
      {forgot && via === 'app' && <AuthNote tone="amber" icon="warning" text={t('auth.forgotAppNote')} />}
    </SentCodeForm>
  )
}

interface IdentifierStepProps {
  forgot: boolean
  identifier: string
  onIdentifier: (identifier: string) => void
  kit: FlowKit
  send: () => Promise<unknown>
  onExit: () => void
}

function IdentifierStep({ forgot, identifier, onIdentifier, kit, send, onExit }: IdentifierStepProps) {
  const { busy, run } = useFlowBusy(kit)
  const [error, setError] = useState<string | null>(null)
  const [isNew] = useState(identifier === '')

  const submit = () =>
    void run(async () => {
      if (!identifier.trim()) return setError(t('auth.enterIdentifier'))
      setError(null)
      try {
        await send()
      } catch (failure) {
        if (kit.mounted()) setError(kit.errorText(failure))
      }
    })

  return (
    <>
      {forgot && <AuthNote tone="violet" icon="key" text={t('auth.forgotInfo')} />}
      <AuthRow first label={t('auth.identifier')} icon="user" value={identifier}>
        {(input) => (
          <IdentifierInput
            {...input}
            autoFocus={isNew}
            editable={!busy}
            onChangeText={(text) => {
              setError(null)
              onIdentifier(text)
            }}
            returnKeyType="send"
            onSubmitEditing={submit}
          />
        )}
      </AuthRow>
      <AuthError text={error} />
      <AuthButton
        label={t('auth.sendCode')}
        icon={<Icon name="send" size={18} color={authColors.onButton} />}
        busy={busy}
        onPress={submit}
      />
      <AuthLink label={t('auth.loginWithPassword')} disabled={busy} onPress={onExit} />
    </>
  )
}
