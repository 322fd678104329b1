import { useEffect } from 'react'
import { ActivityIndicator, StyleSheet } from 'react-native'
import { Avatar } from '@/avatars/Avatar'
import { accountName } from '@/core/session/accountIndex'
import { useAccounts } from '@/core/session/useAccounts'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { ConfirmDialog } from '@/ui/layers/ConfirmDialog'
import { closeAllOverlays } from '@/ui/layers/overlay'
import { swapIn } from '@/ui/motion/chatAnim'
import { exiting } from '@/ui/motion/layoutMotion'
import { duration, easing } from '@/ui/motion/motion'
import { Moving } from '@/ui/motion/Moving'
import { AppText } from '@/ui/text/AppText'
import { colors, textStyles } from '@/ui/theme'
import { AccountsSheet } from './AccountsSheet'
import { answerAsk } from './accountSwitching'

const coverOut = exiting({
  opacity: { from: 1, to: 0, run: { duration: duration.short, easing: easing.out } },
})

function SwitchCover() {
  const switchingTo = useAccounts((state) => state.switchingTo)
  const cover = useAccounts((state) => state.cover)
  const switching = useChat((state) => state.status === 'switching')
  const seq = cover?.seq ?? 0

  useEffect(() => {
    if (seq) closeAllOverlays()
  }, [seq])

  if (!switchingTo && !cover && !switching) return null
  const person = switchingTo ?? cover?.to
  const adding = cover && !person ? t('accounts.adding') : ''
  const text = person ? t('accounts.switching', { name: accountName(person) }) : adding
  return (
    <Moving
      entering={swapIn}
      exiting={coverOut}
      accessibilityLiveRegion="polite"
      testID="switch-cover"
      style={styles.cover}
    >
      {person && (
        <Avatar name={person.displayName || person.username} id={person.id} uri={person.avatar} size="lg" />
      )}
      {text !== '' && (
        <AppText numberOfLines={2} style={styles.text}>
          {text}
        </AppText>
      )}
      <ActivityIndicator color={colors.accent} />
    </Moving>
  )
}

/** Whether the running call may end for what was asked. */
function EndCallQuestion() {
  const ask = useAccounts((state) => state.ask)
  const account = useAccounts((state) => state.list.find(({ id }) => id === state.ask?.id))
  return (
    <ConfirmDialog
      visible={ask !== null}
      title={t('accounts.endCallTitle')}
      message={
        ask?.kind === 'add'
          ? t('accounts.endCallAdd')
          : t('accounts.endCallSwitch', { name: accountName(account) })
      }
      confirmLabel={t('accounts.endCallConfirm')}
      danger
      onConfirm={() => answerAsk(true)}
      onCancel={() => answerAsk(false)}
    />
  )
}

/** What lies over the screens while accounts change. */
export function AccountSwitchHost() {
  return (
    <>
      <SwitchCover />
      <EndCallQuestion />
      <AccountsSheet />
    </>
  )
}

const styles = StyleSheet.create({
  cover: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 16,
    padding: 32,
    backgroundColor: colors.bgPrimary,
  },
  text: { ...textStyles.heading, color: colors.textHeading, textAlign: 'center' },
})
