import { useCallback, useLayoutEffect, useReducer, useState } from 'react'
import { ActivityIndicator, StyleSheet, View } from 'react-native'
import { useAuthOptions } from '@/auth/flow/authOptions'
import type { StageHead } from '@/auth/flow/flowKit'
import { AuthScreen } from '@/auth/frame/AuthScreen'
import { PhoneDoor } from '@/auth/phone-door/PhoneDoor'
import { PasswordSignup } from '@/auth/sign-up/PasswordSignup'
import { useAccountForm } from '@/auth/sign-up/useAccountForm'
import { useCoverRelease } from '@/core/session/switchCover'
import { useAccounts } from '@/core/session/useAccounts'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { softKeyboard } from '@/platform/keyboard/softKeyboard'
import { backKey } from '@/platform/screen/backKey'
import { swapIn } from '@/ui/motion/chatAnim'
import { Moving } from '@/ui/motion/Moving'
import { colors } from '@/ui/theme'
import { toast } from '@/ui/toast/toast'
import { useLatest } from '@/ui/useLatest'
import { CodeLogin } from './CodeLogin'
import { type FooterQuestion, LoginFooter } from './LoginFooter'
import { NewPassword } from './NewPassword'
import { PasswordDoor } from './PasswordDoor'
import { formOf, signInFlow, type Stage, startOfFlow } from './signInFlow'
import { gateHead, SignInGate } from './SignInGate'
import { useFlowKit } from './useFlowKit'
import { useSignInOptions } from './useSignInOptions'

/** Between two accounts the screen only lies under the cover, and need not be drawn. */
export function LoginScreen() {
  const signedOut = useChat((state) => state.status === 'signedOut')
  const [used, setUsed] = useState(signedOut)
  if (signedOut && !used) setUsed(true)
  return used ? <SignIn /> : null
}

const plainHead = (): StageHead => ({ title: t('login.title'), sub: t('auth.loginSub') })

const renewalHead = (): StageHead => ({
  title: t('auth.newPassTitle'),
  sub: t('auth.newPassSub'),
  compact: true,
  hold: true,
})

/** Leads a signed-out user, or one who adds an account, into a session. */
function SignIn() {
  useCoverRelease()
  const [flow, dispatch] = useReducer(signInFlow, null, () => startOfFlow(useAccounts.getState().prefill))
  const { ready, options } = useSignInOptions()
  const kit = useFlowKit(dispatch)
  // Of both ways to sign up: the other one may take the form's place while somebody writes.
  const account = useAccountForm()
  const { stage, entry, gate, renewing, reported } = flow

  const form = formOf(flow, { ready, sms: options.sms })
  const content = `${form}-${flow.visit}`
  // A stage reports its head from an effect, which a new function each time would run for ever.
  const report = useCallback(
    (head: StageHead) => dispatch({ type: 'headReported', content, head }),
    [content],
  )

  function goTo(to: Stage): void {
    if (kit.busy) return
    softKeyboard.hide()
    dispatch({ type: 'went', to })
    // The line may have been missing when the screen asked.
    void useAuthOptions.getState().refresh()
  }
  function choosePhone(): void {
    if (!kit.busy) dispatch({ type: 'usePhone' })
  }
  function returnTo(id: number): void {
    if (!kit.busy) void useChat.getState().switchAccount(id)
  }
  function closeGate(reason?: string): void {
    dispatch({ type: 'gateClosed' })
    if (reason) toast(reason, '⚠️', 4000)
  }

  const hasPhoneDoor = ready && options.sms
  const back = useLatest(() => {
    const left = useAccounts.getState().returnTo
    if (form === 'password' && hasPhoneDoor) {
      choosePhone()
      return true
    }
    if (left !== null) returnTo(left)
    return left !== null
  })
  // Ahead of the effects of the stages, which are to be asked first.
  useLayoutEffect(() => backKey.listen(back), [back])

  const stageHead = reported?.content === content ? reported.head : plainHead()
  const head = renewing ? renewalHead() : gate ? gateHead(gate.step) : stageHead
  const isCovered = gate !== null || renewing !== null
  // Another stage would throw away what was reached.
  const mayLeave = !head.hold && form !== 'waiting'
  const step = renewing ? 'renewal' : (gate?.step.ticket ?? content)

  const questions: Partial<Record<Stage, FooterQuestion>> = {
    door: { text: t('auth.noAccount'), link: t('auth.registerLink'), onPress: () => goTo('register') },
    register: { text: t('auth.haveAccountQ'), link: t('auth.loginLink'), onPress: () => goTo('door') },
  }
  const stageProps = {
    kit,
    options,
    account,
    onHead: report,
    onUsePassword: (identifier?: string) => dispatch({ type: 'usePassword', identifier }),
  }
  const exit = () => dispatch({ type: 'went', to: 'door' })

  return (
    <AuthScreen
      page={`${step} ${head.title} ${head.hold}`}
      mascot
      title={head.title}
      sub={head.sub}
      compact={head.compact}
      langSwitchHidden={head.hold}
      footer={
        <LoginFooter
          onReturn={renewing ? undefined : returnTo}
          question={mayLeave ? questions[stage] : undefined}
        />
      }
    >
      {gate && (
        <Moving key={gate.step.ticket} entering={swapIn}>
          <SignInGate {...gate} kit={kit} onDone={closeGate} />
        </Moving>
      )}
      {renewing && (
        <Moving entering={swapIn}>
          <NewPassword
            reply={renewing}
            kit={kit}
            onCancel={() => dispatch({ type: 'renewalLeft' })}
            onSaved={(entry) => dispatch({ type: 'renewed', entry })}
          />
        </Moving>
      )}
      <View style={isCovered && styles.covered}>
        <Moving key={content} entering={swapIn}>
          {form === 'waiting' && <ActivityIndicator color={colors.accent} />}
          {form === 'phone' && <PhoneDoor {...stageProps} intent="login" />}
          {form === 'phoneSignup' && <PhoneDoor {...stageProps} intent="register" onExit={exit} />}
          {form === 'passwordSignup' && <PasswordSignup {...stageProps} onExit={exit} />}
          {(form === 'code' || form === 'forgot') && (
            <CodeLogin
              {...stageProps}
              forgot={form === 'forgot'}
              initial={entry.identifier.trim()}
              onExit={exit}
            />
          )}
          {form === 'password' && (
            <PasswordDoor
              kit={kit}
              entry={entry}
              onEntry={(typed) => dispatch({ type: 'typed', entry: typed })}
              error={flow.error}
              onError={(error) => dispatch({ type: 'refused', error })}
              onForgot={() => goTo('forgot')}
              onCode={() => goTo('code')}
              onPhone={hasPhoneDoor ? choosePhone : undefined}
            />
          )}
        </Moving>
      </View>
    </AuthScreen>
  )
}

const styles = StyleSheet.create({
  covered: { display: 'none' },
})
