import { useEffect, useReducer, useState } from 'react'
import { AuthNote } from '@/auth/AuthNote'
import { useAuthOptions } from '@/auth/flow/authOptions'
import { askForCode } from '@/auth/flow/codeRequests'
import { type FlowKit, type StageHead, useStageHead } from '@/auth/flow/flowKit'
import { SentCodeForm } from '@/auth/flow/SentCodeForm'
import { refusalOf } from '@/auth/refusal'
import { type AccountForm, heardForm } from '@/auth/sign-up/useAccountForm'
import { iranMobileOf, isSignupTicket } from '@/auth/signInRules'
import type { AuthOptions, Challenge } from '@/core/protocol'
import { api } from '@/core/service/api'
import { isolateLtr } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { softKeyboard } from '@/platform/keyboard/softKeyboard'
import { backKey } from '@/platform/screen/backKey'
import { swapIn } from '@/ui/motion/chatAnim'
import { Moving } from '@/ui/motion/Moving'
import { toast } from '@/ui/toast/toast'
import { useLatest } from '@/ui/useLatest'
import { AbroadStage } from './AbroadStage'
import { ChoiceStage } from './ChoiceStage'
import { LinkStage } from './LinkStage'
import { NumberStage } from './NumberStage'
import { PHONE_START, phoneFlow, type PhoneFlow, stageBefore } from './phoneFlow'
import { phoneHead } from './phoneHeads'
import type { DoorTexts, PhoneStageProps } from './phoneStageProps'
import { ProfileStage } from './ProfileStage'

interface PhoneDoorProps {
  intent: 'login' | 'register'
  options: AuthOptions
  account: AccountForm
  kit: FlowKit
  onHead: (head: StageHead) => void
  onUsePassword: (identifier?: string) => void
  /** Left out where the door is the first form of the screen. */
  onExit?: () => void
}

const NO_TEXTS = new Set<unknown>(['sms_down', 'no_channel'])

/** Signs in or up with an Iranian mobile number, and leads those who have none to a request. */
export function PhoneDoor({ intent, options, account, kit, onHead, onUsePassword, onExit }: PhoneDoorProps) {
  const [flow, dispatch] = useReducer(phoneFlow, PHONE_START)
  const [texts, setTexts] = useState<DoorTexts>({ identifier: '', password: '', note: '', email: '' })
  const form = heardForm(account, () => dispatch({ type: 'told', message: null }))
  useStageHead(onHead, phoneHead(flow.stage, intent))

  /** null when no texts can be sent: the screen may then offer another form. */
  async function sendCode(phone: string): Promise<Challenge | null> {
    try {
      const challenge = await askForCode(`phone ${phone}`, () => api.phoneStart(phone))
      if (kit.mounted()) dispatch({ type: 'codeSent', challenge })
      return challenge
    } catch (failure) {
      if (!NO_TEXTS.has(refusalOf(failure).code)) throw failure
      toast(kit.errorText(failure), '📵', 5000)
      void useAuthOptions.getState().refresh()
      return null
    }
  }

  async function verify(code: string): Promise<string | undefined> {
    if (!flow.challenge) return
    const reply = await api.phoneVerify(flow.challenge.challengeId, code)
    if (!isSignupTicket(reply)) return kit.finish(reply)
    softKeyboard.hide()
    if (kit.mounted()) dispatch({ type: 'confirmed', ticket: reply })
  }

  function go(to: PhoneFlow['stage']): void {
    if (!kit.busy) dispatch({ type: 'went', to })
  }

  const back = useLatest(() => {
    const before = stageBefore(flow.stage)
    if (kit.busy) return true
    if (before) go(before)
    else onExit?.()
    return before !== null || onExit !== undefined
  })
  useEffect(() => backKey.listen(back), [back])

  const phone = iranMobileOf(flow.phone) ?? flow.phone
  const props: PhoneStageProps = {
    flow,
    dispatch,
    go,
    kit,
    texts,
    onTexts: (change) => setTexts((now) => ({ ...now, ...change })),
    form,
    onUsePassword,
  }
  return (
    <Moving key={flow.stage} entering={swapIn}>
      {flow.stage === 'phone' && <NumberStage {...props} options={options} sendCode={sendCode} />}
      {flow.stage === 'code' && flow.challenge && (
        <SentCodeForm
          kit={kit}
          challenge={flow.challenge}
          sms
          onCode={verify}
          onResend={() => sendCode(phone)}
          back={{ label: t('auth.editPhone'), onPress: () => go('phone') }}
        >
          <AuthNote
            tone="green"
            icon="device"
            text={t('auth.codeSentPhone', { to: isolateLtr(flow.challenge.to || phone) })}
          />
          {options.signup?.invitesOnly && (
            <AuthNote tone="violet" icon="ticket" text={t('auth.noCodeInvite')} />
          )}
        </SentCodeForm>
      )}
      {flow.stage === 'choice' && <ChoiceStage {...props} />}
      {flow.stage === 'link' && <LinkStage {...props} />}
      {flow.stage === 'profile' && <ProfileStage {...props} />}
      {flow.stage === 'abroad' && <AbroadStage {...props} />}
    </Moving>
  )
}
