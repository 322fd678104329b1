import { ActivityIndicator, StyleSheet, View } from 'react-native'
import { authStyles } from '@/auth/authStyles'
import { dirStyle, isolate, langDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { blockUser, useIsBlocked } from '@/messaging/people/blocked'
import { Icon } from '@/ui/Icon'
import { PressScale } from '@/ui/motion/PressScale'
import { AppText } from '@/ui/text/AppText'
import { OneLine } from '@/ui/text/OneLine'
import { readingRow } from '@/ui/text/readingRow'
import { colors, fonts, textStyles } from '@/ui/theme'
import { tellOutcome } from '@/ui/toast/tellOutcome'
import { useBusy } from '@/ui/useBusy'
import type { ReportTarget } from './abuseReportRules'

/** Thanks for the report, and offers to block whom it was about. */
export function ReportSent({ target, onClose }: { target: ReportTarget; onClose: () => void }) {
  const { userId, username, name } = target
  const isMe = useChat((state) => state.user?.id === userId)
  const isBlocked = useIsBlocked(userId)
  const { busy, run } = useBusy()

  const block = () =>
    void run(async () => {
      const isDone = await tellOutcome(
        blockUser({ id: userId, username: username ?? '', displayName: name }),
        {
          done: t('block.blocked', { name: isolate(name) }),
          failed: t('block.failed'),
        },
      )
      if (isDone) onClose()
    })

  return (
    <View aria-live="polite" style={styles.sent}>
      <View style={styles.check}>
        <Icon name="check" size={34} color={colors.accent} />
      </View>
      <AppText accessibilityRole="header" style={styles.title}>
        {t('abuse.sent')}
      </AppText>
      <AppText style={[authStyles.note, styles.body]}>{t('abuse.sentBody')}</AppText>
      {userId !== 0 && !isMe && !isBlocked && (
        <PressScale
          accessibilityRole="button"
          disabled={busy}
          onPress={block}
          style={[styles.button, readingRow(), styles.block]}
        >
          {busy ? (
            <ActivityIndicator color={colors.danger} />
          ) : (
            <>
              <Icon name="block" size={18} color={colors.danger} />
              <OneLine style={[styles.buttonText, styles.blockText, dirStyle(langDir())]}>
                {t('abuse.blockToo', { name: isolate(name) })}
              </OneLine>
            </>
          )}
        </PressScale>
      )}
      <PressScale accessibilityRole="button" onPress={onClose} style={[styles.button, styles.close]}>
        <AppText style={styles.buttonText}>{t('common.close')}</AppText>
      </PressScale>
    </View>
  )
}

const styles = StyleSheet.create({
  sent: { alignItems: 'center', gap: 10, paddingTop: 40 },
  check: {
    alignItems: 'center',
    justifyContent: 'center',
    width: 76,
    height: 76,
    borderRadius: 38,
    backgroundColor: colors.accentSoft,
  },
  title: { ...textStyles.title, color: colors.textHeading },
  body: { marginBottom: 14, textAlign: 'center' },
  button: {
    alignSelf: 'stretch',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    height: 52,
    paddingHorizontal: 16,
    borderRadius: 15,
  },
  block: { backgroundColor: colors.dangerSoft },
  close: { backgroundColor: colors.bgTertiary },
  buttonText: { ...textStyles.label, fontFamily: fonts.semibold, flexShrink: 1, color: colors.textHeading },
  blockText: { color: colors.danger },
})
