import { useState } from 'react'
import { ActivityIndicator, StyleSheet, TextInput, View } from 'react-native'
import { AuthError } from '@/auth/AuthError'
import { AuthField } from '@/auth/AuthField'
import { authStyles } from '@/auth/authStyles'
import { refusalOf } from '@/auth/refusal'
import { api } from '@/core/service/api'
import { firstCharacters } from '@/core/textCut'
import { dirStyle, fieldDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { Icon } from '@/ui/Icon'
import { PressScale } from '@/ui/motion/PressScale'
import { AppText } from '@/ui/text/AppText'
import { colors, textStyles } from '@/ui/theme'
import {
  REPORT_NOTE_MAX,
  reportErrorKey,
  reportNote,
  type ReportReason,
  type ReportTarget,
} from './abuseReportRules'
import { ReportTargetCard } from './ReportTargetCard'

interface ReportNoteProps {
  target: ReportTarget
  reason: ReportReason
  note: string
  onNote: (note: string) => void
  busy: boolean
  run: (task: () => Promise<void>) => Promise<void>
  onSent: () => void
}

/** Takes a note to the report, and sends it. */
export function ReportNote({ target, reason, note, onNote, busy, run, onSent }: ReportNoteProps) {
  const [error, setError] = useState<string | null>(null)
  const [focused, setFocused] = useState(false)

  const send = () =>
    void run(async () => {
      setError(null)
      const { kind, userId, messageId } = target
      const words = { reason: reason.reason, note: reportNote(note) }
      const reporter = useChat.getState().user?.id
      try {
        await api.reportAbuse(kind === 'user' ? { kind, userId, ...words } : { kind, messageId, ...words })
        if (useChat.getState().user?.id === reporter) onSent()
      } catch (failure) {
        setError(t(reportErrorKey(refusalOf(failure).code)))
      }
    })

  return (
    <>
      <View style={styles.head}>
        <Icon name={reason.icon} size={34} color={colors.danger} />
        <AppText accessibilityRole="header" style={styles.reason}>
          {t(reason.text)}
        </AppText>
      </View>
      <ReportTargetCard {...target} />
      <AuthField tall focused={focused}>
        <TextInput
          multiline
          value={note}
          editable={!busy}
          onChangeText={(text) => {
            setError(null)
            onNote(firstCharacters(text, REPORT_NOTE_MAX))
          }}
          onFocus={() => setFocused(true)}
          onBlur={() => setFocused(false)}
          placeholder={t('abuse.notePh')}
          placeholderTextColor={colors.textMuted}
          accessibilityLabel={t('abuse.notePh')}
          style={[authStyles.input, authStyles.lines, dirStyle(fieldDir(note))]}
        />
      </AuthField>
      <AuthError text={error} />
      <PressScale
        scaleTo={0.97}
        accessibilityRole="button"
        accessibilityLabel={t('abuse.send')}
        disabled={busy}
        onPress={send}
        style={[styles.send, busy && styles.sending]}
      >
        {busy ? (
          <ActivityIndicator color={colors.textHeading} />
        ) : (
          <AppText style={styles.sendText}>{t('abuse.send')}</AppText>
        )}
      </PressScale>
    </>
  )
}

const styles = StyleSheet.create({
  head: { alignItems: 'center', gap: 8 },
  reason: { ...textStyles.title, color: colors.textHeading },
  send: {
    alignItems: 'center',
    justifyContent: 'center',
    height: 52,
    borderRadius: 15,
    backgroundColor: colors.danger,
  },
  sending: { opacity: 0.6 },
  sendText: { ...textStyles.heading, color: colors.textHeading },
})
