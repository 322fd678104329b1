import { useLocalSearchParams } from 'expo-router'
import { useState } from 'react'
import { ActivityIndicator, StyleSheet, View } from 'react-native'
import { refusalOf } from '@/auth/refusal'
import { ownedServersOf, removalBlocked, removalModeOf, usernameMatches } from '@/auth/removalRules'
import type { RemovalState } from '@/core/protocol'
import { api } from '@/core/service/api'
import { apiErrorText } from '@/core/service/serverErrorText'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { Icon } from '@/ui/Icon'
import { leaveScreen } from '@/ui/leaveScreen'
import { PressScale } from '@/ui/motion/PressScale'
import { Page } from '@/ui/Page'
import { AppText } from '@/ui/text/AppText'
import { OneLine } from '@/ui/text/OneLine'
import { readingRow } from '@/ui/text/readingRow'
import { colors, fonts, textStyles } from '@/ui/theme'
import { toast } from '@/ui/toast/toast'
import { useBusy } from '@/ui/useBusy'
import { RemovalFacts } from './RemovalFacts'
import { RemovalForm } from './RemovalForm'
import { RemovalObstacles } from './RemovalObstacles'
import { useRemovalState } from './useRemovalState'

const LOOKS = {
  disable: { icon: 'user-x', title: 'removal.disable', confirm: 'removal.disableConfirm' },
  delete: { icon: 'trash', title: 'removal.delete', confirm: 'removal.deleteConfirm' },
} as const

/** Disables or deletes the account, once its owner has read what that means. */
export function AccountRemovalScreen() {
  const params = useLocalSearchParams<{ mode?: string }>()
  const [mode] = useState(() => removalModeOf(params.mode))
  const [userId] = useState(() => useChat.getState().user?.id)
  const username = useChat((state) => state.user?.username ?? '')
  const [info, setInfo] = useRemovalState(mode)
  const [typedName, setTypedName] = useState('')
  const [password, setPassword] = useState('')
  const [error, setError] = useState<string | null>(null)
  const { busy, run } = useBusy()

  const { icon, title, confirm } = LOOKS[mode]
  const isBlocked = removalBlocked(mode, info)
  const isConfirmed = mode === 'disable' || usernameMatches(typedName, username)
  const maySubmit = info !== null && !isBlocked && password !== '' && isConfirmed

  function refused(failure: unknown, known: RemovalState): void {
    const ownedServers = ownedServersOf(failure)
    if (ownedServers) return setInfo({ ...known, ownedServers })
    if (refusalOf(failure).code === 'admin_account') return setInfo({ ...known, isAdmin: true })
    setError(apiErrorText(failure, t('removal.failed')))
    setPassword('')
  }

  const submit = () =>
    void run(async () => {
      if (!info || isBlocked) return
      const missing = !password
        ? t('account.passwordNeeded')
        : isConfirmed
          ? null
          : t('removal.typeUsernameWrong')
      setError(missing)
      if (missing) return
      try {
        if (mode === 'disable') await api.disableAccount(password)
        else await api.deleteAccount(password, typedName.trim())
      } catch (failure) {
        return refused(failure, info)
      }
      if (mode === 'disable') toast(t('removal.disabledDone'), '🔒', 6000)
      else toast(t('removal.deleteRequested', { n: info.graceDays }), '🗑️', 8000)
      if (userId !== undefined) await useChat.getState().removeAccount(userId)
      return true
    })

  const typing = (set: (text: string) => void) => (text: string) => {
    setError(null)
    set(text)
  }

  return (
    <Page title={t(title)}>
      <View style={styles.hero}>
        <Icon name={icon} size={34} color={colors.danger} />
      </View>
      {info === null ? (
        <ActivityIndicator color={colors.accent} />
      ) : (
        <>
          <RemovalFacts mode={mode} graceDays={info.graceDays} />
          {mode === 'delete' && <RemovalObstacles {...info} />}
          {!isBlocked && (
            <RemovalForm
              username={mode === 'delete' ? username : null}
              typedName={typedName}
              onName={typing(setTypedName)}
              password={password}
              onPassword={typing(setPassword)}
              busy={busy}
              error={error}
              onSubmit={submit}
            />
          )}
          <View style={[styles.buttons, readingRow()]}>
            <PressScale
              accessibilityRole="button"
              disabled={busy}
              onPress={leaveScreen}
              style={[styles.button, styles.cancel]}
            >
              <AppText style={styles.buttonText}>{t('common.cancel')}</AppText>
            </PressScale>
            {!isBlocked && (
              <View style={[styles.confirm, !maySubmit && !busy && styles.dimmed]}>
                <PressScale
                  accessibilityRole="button"
                  accessibilityLabel={t(confirm)}
                  disabled={!maySubmit || busy}
                  onPress={submit}
                  style={[styles.button, styles.danger, readingRow()]}
                >
                  {busy ? (
                    <ActivityIndicator color={colors.textHeading} />
                  ) : (
                    <>
                      <Icon name={icon} size={17} color={colors.textHeading} />
                      <OneLine style={styles.buttonText}>{t(confirm)}</OneLine>
                    </>
                  )}
                </PressScale>
              </View>
            )}
          </View>
        </>
      )}
    </Page>
  )
}

const styles = StyleSheet.create({
  hero: {
    alignSelf: 'center',
    alignItems: 'center',
    justifyContent: 'center',
    width: 76,
    height: 76,
    borderRadius: 24,
    backgroundColor: colors.dangerSoft,
  },
  buttons: { gap: 10 },
  // They share what their words leave free: on a narrow screen the longer ones need more than their part.
  cancel: { flexGrow: 1 },
  confirm: { flexGrow: 2, flexShrink: 1, minWidth: 0 },
  dimmed: { opacity: 0.5 },
  button: {
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    height: 50,
    paddingHorizontal: 10,
    borderRadius: 15,
    backgroundColor: colors.bgTertiary,
  },
  danger: { backgroundColor: colors.danger },
  buttonText: { ...textStyles.label, fontFamily: fonts.semibold, color: colors.textHeading },
})
