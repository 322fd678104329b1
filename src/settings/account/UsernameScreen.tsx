import { useCallback, useEffect, useState } from 'react'
import { ActivityIndicator, StyleSheet, View } from 'react-native'
import type { UsernameState } from '@/core/protocol'
import { api } from '@/core/service/api'
import { dirStyle } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { Icon } from '@/ui/Icon'
import { LoadFailed } from '@/ui/LoadFailed'
import { AppText } from '@/ui/text/AppText'
import { OneLine } from '@/ui/text/OneLine'
import { readingRow } from '@/ui/text/readingRow'
import { colors, textStyles } from '@/ui/theme'
import { useNewest } from '@/ui/useNewest'
import { Card } from '../kit/Card'
import { SettingsPage } from '../kit/SettingsPage'
import { UsernameForm } from './UsernameForm'
import { dayOf } from './usernameRules'

const USERNAME_DAYS_DEFAULT = 15

/** When a name may be changed, and what that needs. */
function useChangeState() {
  const [state, setState] = useState<UsernameState | 'failed' | null>(null)
  const askAnew = useNewest()
  const load = useCallback(() => {
    const isWanted = askAnew()
    setState(null)
    api.usernameState().then(
      (answer) => isWanted() && setState(answer),
      () => isWanted() && setState('failed'),
    )
  }, [askAnew])
  useEffect(load, [load])
  return { state, setState, load }
}

function TooSoon({ next, days }: { next: string; days: number }) {
  return (
    <Card padded>
      <View style={styles.soon}>
        <Icon name="calendar-clock" size={24} color={colors.busy} />
        <AppText style={styles.warning}>{t('uname.tooSoon', { date: dayOf(next) })}</AppText>
        <AppText style={styles.text}>{t('uname.rule', { n: days })}</AppText>
      </View>
    </Card>
  )
}

function Points({ texts }: { texts: readonly string[] }) {
  return texts.map((text) => (
    <View key={text} style={[readingRow(), styles.point]}>
      <View style={styles.dot} />
      <AppText style={[styles.text, styles.pointText]}>{text}</AppText>
    </View>
  ))
}

export function UsernameScreen() {
  const user = useChat((state) => state.user)
  const { state, setState, load } = useChangeState()
  if (!user) return null
  const loaded = state === 'failed' ? null : state
  const days = loaded?.days || USERNAME_DAYS_DEFAULT
  const isTooSoon = loaded && !loaded.mayChange && loaded.nextChangeAt
  return (
    <SettingsPage title={t('uname.title')}>
      <View style={styles.hero}>
        <View style={styles.badge}>
          <Icon name="at" size={28} color={colors.accent} />
        </View>
        <OneLine style={[styles.handle, dirStyle('ltr')]}>{`@${user.username}`}</OneLine>
      </View>
      {state === null && <ActivityIndicator color={colors.accent} />}
      {isTooSoon && <TooSoon next={isTooSoon} days={days} />}
      {state === 'failed' && <LoadFailed text={t('sec.loadFailed')} onRetry={load} />}
      {loaded && !isTooSoon && (
        <>
          <Card padded>
            <View style={styles.points}>
              <Points texts={[t('uname.p1', { n: days }), t('uname.p2'), t('uname.p3')]} />
            </View>
          </Card>
          <UsernameForm
            key={user.id}
            user={user}
            state={loaded}
            onTooSoon={(nextChangeAt) => setState({ ...loaded, mayChange: false, nextChangeAt })}
          />
        </>
      )}
    </SettingsPage>
  )
}

const styles = StyleSheet.create({
  hero: { alignItems: 'center', gap: 8, paddingVertical: 8 },
  badge: {
    width: 60,
    height: 60,
    borderRadius: 20,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.accentSoft,
  },
  handle: { ...textStyles.title, maxWidth: '100%', color: colors.textHeading },
  soon: { alignItems: 'center', gap: 10 },
  warning: { ...textStyles.label, color: colors.textPrimary, textAlign: 'center' },
  text: { ...textStyles.note, color: colors.textMuted },
  points: { gap: 8 },
  point: { gap: 8 },
  dot: { width: 5, height: 5, marginTop: 8, borderRadius: 3, backgroundColor: colors.accent },
  pointText: { flex: 1 },
})
