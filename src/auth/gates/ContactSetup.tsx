import { useEffect, useState } from 'react'
import { ActivityIndicator, Pressable, StyleSheet } from 'react-native'
import { refreshQuietly } from '@/accounts/accountRecord'
import { AuthLink, AuthSignOut } from '@/auth/AuthButton'
import { authColors } from '@/auth/authColors'
import { AuthScreen } from '@/auth/frame/AuthScreen'
import type { User } from '@/core/protocol'
import { gateOf } from '@/core/session/accountGate'
import { t, type TextKey } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { Icon } from '@/ui/Icon'
import type { IconName } from '@/ui/iconPaths'
import { useHeld } from '@/ui/motion/usePresence'
import { AppText } from '@/ui/text/AppText'
import { colors, fonts, textStyles, whiteA } from '@/ui/theme'
import { useBusy } from '@/ui/useBusy'
import { AbroadForm } from './AbroadForm'
import { AbroadThread } from './AbroadThread'
import { ContactForm } from './ContactForm'

const POLL_MS = 20_000

interface Head {
  icon: IconName
  title: TextKey
  sub: TextKey
}

const PLAIN: Head = { icon: 'device', title: 'account.title', sub: 'account.sub' }
const HEADS: Readonly<Record<NonNullable<User['abroadStatus']>, Head>> = {
  pending: { icon: 'clock', title: 'account.pendingTitle', sub: 'account.pendingBody' },
  rejected: { icon: 'refused', title: 'account.rejectedTitle', sub: 'account.rejectedBody' },
}

/** Asks again and again, so that an approval opens the app by itself. */
function useApprovalPoll(waiting: boolean): void {
  useEffect(() => void refreshQuietly(), [])
  useEffect(() => {
    if (!waiting) return
    const timer = setInterval(refreshQuietly, POLL_MS)
    return () => clearInterval(timer)
  }, [waiting])
}

/** Holds an account that has no mobile number, or waits to be let off it. */
export function ContactSetup() {
  const present = useChat((state) => state.user)
  // Once let through, the screen fades out as it was.
  const user = useHeld(present, gateOf(present) !== null)
  const [chosen, setChosen] = useState<'number' | 'abroad' | null>(null)
  const [awaitsCode, setAwaitsCode] = useState(false)
  const status = user?.abroadStatus
  const pending = status === 'pending'
  useApprovalPoll(pending || Boolean(user?.awaitingApproval))

  const view = chosen ?? (pending ? 'thread' : 'number')
  const { icon, title, sub } = (status && HEADS[status]) || PLAIN
  const chooseNumber = () => setChosen('number')

  return (
    <AuthScreen
      page={`${view}-${awaitsCode}`}
      compact
      icon={<Icon name={icon} size={34} color={authColors.light} />}
      title={t(title)}
      sub={t(sub)}
      langSwitchHidden={awaitsCode}
      footer={<AuthSignOut onPress={() => void useChat.getState().logout()} />}
    >
      {view === 'number' && (
        <>
          <ContactForm onChallenge={setAwaitsCode} />
          {pending ? (
            <AuthLink label={t('common.back')} onPress={() => setChosen(null)} />
          ) : (
            <AuthLink
              label={t('account.abroadLink')}
              icon={<Icon name="globe" size={14} color={colors.textSecondary} />}
              onPress={() => setChosen('abroad')}
            />
          )}
        </>
      )}
      {view === 'abroad' && <AbroadForm onDone={() => setChosen(null)} onCancel={chooseNumber} />}
      {view === 'thread' && (
        <>
          <AbroadThread />
          <CheckAgain />
          <AuthLink label={t('account.haveIranNumber')} onPress={chooseNumber} />
        </>
      )}
    </AuthScreen>
  )
}

function CheckAgain() {
  const { busy, run } = useBusy()
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t('account.checkAgain')}
      disabled={busy}
      onPress={() => void run(refreshQuietly)}
      style={({ pressed }) => [styles.check, pressed && styles.checkPressed]}
    >
      {busy ? (
        <ActivityIndicator size="small" color={colors.textPrimary} />
      ) : (
        <>
          <Icon name="retry" size={16} color={colors.textPrimary} />
          <AppText style={styles.checkText}>{t('account.checkAgain')}</AppText>
        </>
      )}
    </Pressable>
  )
}

const styles = StyleSheet.create({
  check: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    height: 48,
    marginTop: 16,
    marginBottom: 6,
    borderRadius: 15,
    backgroundColor: whiteA(0.07),
  },
  checkPressed: { backgroundColor: whiteA(0.12) },
  checkText: { ...textStyles.body, fontFamily: fonts.semibold, color: colors.textPrimary },
})
