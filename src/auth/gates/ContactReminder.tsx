import { type ReactNode, useEffect, useState } from 'react'
import { ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { AuthLink } from '@/auth/AuthButton'
import { authColors, authGradients } from '@/auth/authColors'
import { authStyles } from '@/auth/authStyles'
import { hasCall, useCall } from '@/calls/callStore'
import { serviceNow } from '@/core/serviceTime'
import { isFa } from '@/i18n/language'
import { t, tRaw } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { foreground } from '@/platform/device/foreground'
import { useKeyboardInset } from '@/platform/keyboard/keyboardInset'
import { gradientFill } from '@/platform/views/gradient'
import { Icon } from '@/ui/Icon'
import { DialogFrame } from '@/ui/layers/DialogFrame'
import { dialogStyles } from '@/ui/layers/dialogStyles'
import { PressScale } from '@/ui/motion/PressScale'
import { AppText } from '@/ui/text/AppText'
import { readingRow } from '@/ui/text/readingRow'
import { colors, fonts, textStyles } from '@/ui/theme'
import { AbroadForm } from './AbroadForm'
import { ContactForm } from './ContactForm'
import { reminderDue, timeLeftText } from './reminderRules'

const CLOCK_MS = 60_000
const AROUND = 32
const LEAST_HEIGHT = 200

/** When each user put the reminder off; a new start of the app forgets it. */
const putOffAt = new Map<number, number>()

/** The time, renewed each minute and whenever the app comes back. */
function useSlowClock(): [now: number, renew: () => void] {
  const [now, setNow] = useState(serviceNow)
  useEffect(() => {
    const renew = () => setNow(serviceNow())
    const timer = setInterval(renew, CLOCK_MS)
    const stop = foreground.listen((active) => active && renew())
    return () => {
      clearInterval(timer)
      stop()
    }
  }, [])
  return [now, () => setNow(serviceNow())]
}

/** Asks for a mobile number while the account still works without one. */
export function ContactReminder() {
  const [now, renew] = useSlowClock()
  const [abroad, setAbroad] = useState(false)
  const inCall = useCall(hasCall)
  const userId = useChat(({ user }) => user?.id ?? 0)
  const hasPhone = useChat(({ user }) => Boolean(user?.phone))
  const deadline = useChat(({ user }) => user?.contactDeadline ?? null)
  const isDue = reminderDue(deadline, hasPhone, now, putOffAt.get(userId) ?? 0)

  function later(): void {
    putOffAt.set(userId, serviceNow())
    renew()
  }

  return (
    <DialogFrame
      visible={isDue && !inCall}
      keyboardAvoiding
      padding={AROUND / 2}
      onRequestClose={later}
      onClosed={() => setAbroad(false)}
    >
      <ReminderCard end={Date.parse(deadline ?? '')} now={now} onLater={later}>
        {abroad ? (
          <AbroadForm onCancel={() => setAbroad(false)} />
        ) : (
          <>
            <ContactForm />
            <AuthLink
              label={t('account.abroadLink')}
              icon={<Icon name="globe" size={14} color={colors.textSecondary} />}
              onPress={() => setAbroad(true)}
            />
          </>
        )}
      </ReminderCard>
    </DialogFrame>
  )
}

interface ReminderCardProps {
  /** Epoch ms. */
  end: number
  now: number
  onLater: () => void
  children: ReactNode
}

function ReminderCard({ end, now, onLater, children }: ReminderCardProps) {
  const insets = useSafeAreaInsets()
  const { height } = useWindowDimensions()
  const room = height - insets.top - insets.bottom - useKeyboardInset() - AROUND
  const [before = '', after = ''] = tRaw('account.graceBody').split('{left}')
  const date = dateText(end)
  return (
    <View style={[dialogStyles.card, styles.card, { maxHeight: Math.max(LEAST_HEIGHT, room) }]}>
      <ScrollView bounces={false} keyboardShouldPersistTaps="handled" contentContainerStyle={styles.content}>
        <View style={[styles.tile, gradientFill(authGradients.tile)]}>
          <Icon name="device" size={28} color={authColors.light} />
        </View>
        <AppText accessibilityRole="header" style={dialogStyles.title}>
          {t('account.graceTitle')}
        </AppText>
        <AppText style={[authStyles.note, styles.body]}>
          {before}
          <Text style={styles.left}>{timeLeftText(end - now)}</Text>
          {after}
        </AppText>
        {date ? (
          <View style={[styles.date, readingRow()]}>
            <Icon name="clock" size={14} color={colors.textSecondary} />
            <AppText style={styles.dateText}>{date}</AppText>
          </View>
        ) : null}
        {children}
      </ScrollView>
      {/* In sight however little room there is. */}
      <PressScale accessibilityRole="button" onPress={onLater} style={styles.later}>
        <AppText style={dialogStyles.buttonText}>{t('common.later')}</AppText>
      </PressScale>
    </View>
  )
}

function dateText(time: number): string {
  try {
    const form = { dateStyle: 'medium', timeStyle: 'short' } as const
    return new Intl.DateTimeFormat(isFa() ? 'fa-IR' : 'en-US', form).format(time)
  } catch {
    return ''
  }
}

const styles = StyleSheet.create({
  card: { padding: 0, overflow: 'hidden' },
  content: { padding: 20, paddingBottom: 0 },
  tile: {
    alignSelf: 'center',
    alignItems: 'center',
    justifyContent: 'center',
    width: 60,
    height: 60,
    marginBottom: 12,
    borderRadius: 19,
  },
  body: { marginTop: 6, textAlign: 'center' },
  left: { color: colors.accent, fontFamily: fonts.bold },
  date: {
    alignSelf: 'center',
    alignItems: 'center',
    gap: 6,
    marginTop: 10,
    marginBottom: 18,
    paddingHorizontal: 12,
    paddingVertical: 5,
    borderRadius: 12,
    backgroundColor: colors.bgTertiary,
  },
  dateText: { ...textStyles.note, fontFamily: fonts.medium, color: colors.textSecondary },
  later: {
    alignItems: 'center',
    justifyContent: 'center',
    height: 46,
    marginTop: 8,
    marginHorizontal: 20,
    marginBottom: 20,
    borderRadius: 13,
    backgroundColor: colors.bgTertiary,
  },
})
