import { useCallback, useLayoutEffect, useState } from 'react'
import { ActivityIndicator, StyleSheet, View } from 'react-native'
import { AuthScreen } from '@/auth/frame/AuthScreen'
import { useCoverRelease } from '@/core/switchCover'
import { useAccounts } from '@/core/useAccounts'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { backKey } from '@/platform/backKey'
import { softKeyboard } from '@/platform/softKeyboard'
import { swapIn } from '@/ui/chatAnim'
import { Moving } from '@/ui/Moving'
import { colors } from '@/ui/theme'
import { toast } from '@/ui/toast'
import { useLatest } from '@/ui/usePresence'
import type { OpenGate, StageHead } from './flowKit'
import { type FooterQuestion, LoginFooter } from './LoginFooter'
import { loginStages, type StageName } from './loginStages'
import { PasswordDoor } from './PasswordDoor'
import { gateHead, SignInGate } from './SignInGate'
import { useFlowKit } from './useFlowKit'
import { useSignInOptions } from './useSignInOptions'

/** The door is the phone number where codes can be texted, and the password elsewhere. */
type Stage = 'door' | Exclude<StageName, 'phone'>

/** Between two accounts the screen only lies under the cover, and need not be drawn. */
export function LoginScreen() {
  const signedOut = useChat((state) => state.status === 'signedOut')
  const [used, setUsed] = useState(signedOut)
  if (signedOut && !used) setUsed(true)
  return used ? <SignIn /> : null
}

/** Leads a signed-out user, or one who adds an account, into a session. */
function SignIn() {
  useCoverRelease()
  const [prefill] = useState(() => useAccounts.getState().prefill)
  const [stage, setStage] = useState<Stage>('door')
  // Makes each entry into a stage a fresh one.
  const [visit, setVisit] = useState(0)
  const [byPassword, setByPassword] = useState(prefill !== null)
  const [entry, setEntry] = useState({ identifier: prefill ?? '', password: '' })
  const [error, setError] = useState<string | null>(null)
  const [gate, setGate] = useState<OpenGate | null>(null)
  const [reported, setReported] = useState<{ content: string; head: StageHead } | null>(null)
  const { ready, options } = useSignInOptions()
  const kit = useFlowKit(setGate)

  const hasPhoneDoor = loginStages.phone !== undefined && options.sms
  const isWaiting = loginStages.phone !== undefined && !ready && stage === 'door' && !byPassword
  const door = hasPhoneDoor && !byPassword ? 'phone' : 'password'
  const shown = stage === 'door' ? door : stage
  const content = `${shown}-${visit}`
  // A stage reports its head from an effect, which a new function each time would run for ever.
  const report = useCallback((head: StageHead) => setReported({ content, head }), [content])

  function go(next: Stage): void {
    setError(null)
    setStage(next)
  }
  function goTo(next: Stage): void {
    if (kit.busy) return
    softKeyboard.hide()
    if (next !== 'door') setVisit(visit + 1)
    go(next)
  }
  function choosePassword(chosen: boolean, identifier = entry.identifier): void {
    setEntry({ ...entry, identifier })
    setByPassword(chosen)
    go('door')
  }
  function returnTo(id: number): void {
    if (!kit.busy) void useChat.getState().switchAccount(id)
  }
  function closeGate(reason?: string): void {
    setGate(null)
    if (reason) toast(reason, '⚠️', 4000)
  }

  const back = useLatest(() => {
    const left = useAccounts.getState().returnTo
    if (shown === 'password' && hasPhoneDoor) {
      if (!kit.busy) choosePassword(false)
      return true
    }
    if (left !== null) returnTo(left)
    return left !== null
  })
  // Ahead of the effects of the stages, which are to be asked first.
  useLayoutEffect(() => backKey.listen(back), [back])

  const head = gate ? gateHead(gate.step) : reported?.content === content ? reported.head : null
  const { title, sub, compact, hold } = head ?? { title: t('login.title'), sub: t('auth.loginSub') }
  const way = (name: Exclude<StageName, 'phone'>) => loginStages[name] && (() => goTo(name))
  const Form = shown === 'password' ? null : loginStages[shown]

  const questions: Partial<Record<Stage, FooterQuestion>> = {
    door: { text: t('auth.noAccount'), link: t('auth.registerLink'), onPress: way('register') },
    register: { text: t('auth.haveAccountQ'), link: t('auth.loginLink'), onPress: () => goTo('door') },
  }

  return (
    <AuthScreen
      page={gate?.step.ticket ?? content}
      mascot
      title={title}
      sub={sub}
      compact={compact}
      langSwitchHidden={hold}
      footer={<LoginFooter onReturn={returnTo} question={gate || isWaiting ? undefined : questions[stage]} />}
    >
      {gate && (
        <Moving key={gate.step.ticket} entering={swapIn}>
          <SignInGate {...gate} kit={kit} onDone={closeGate} />
        </Moving>
      )}
      <View style={gate && styles.covered}>
        {isWaiting ? (
          <ActivityIndicator color={colors.accent} />
        ) : Form ? (
          <Form
            key={content}
            kit={kit}
            options={options}
            identifier={entry.identifier.trim()}
            onHead={report}
            onUsePassword={(identifier) => choosePassword(true, identifier)}
            onExit={() => go('door')}
          />
        ) : (
          <PasswordDoor
            kit={kit}
            entry={entry}
            onEntry={setEntry}
            error={error}
            onError={setError}
            onForgot={way('forgot')}
            onCode={way('code')}
            onPhone={hasPhoneDoor ? () => !kit.busy && choosePassword(false) : undefined}
          />
        )}
      </View>
    </AuthScreen>
  )
}

const styles = StyleSheet.create({
  covered: { display: 'none' },
})
