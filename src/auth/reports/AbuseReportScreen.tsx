import { useLocalSearchParams } from 'expo-router'
import { useEffect, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { type ReportReason, reportTargetOf } from '@/auth/abuseReportRules'
import { useBusy } from '@/auth/useBusy'
import { t } from '@/i18n/text'
import { loadBlocked } from '@/messaging/people/blocked'
import { swapIn } from '@/ui/chatAnim'
import { FormScroll } from '@/ui/FormScroll'
import { Moving } from '@/ui/Moving'
import { PageHeader } from '@/ui/PageHeader'
import { colors } from '@/ui/theme'
import { useLeaveScreen } from '@/ui/useLeaveScreen'
import { ReportNote } from './ReportNote'
import { ReportReasons } from './ReportReasons'
import { ReportSent } from './ReportSent'
import { ReportTargetCard } from './ReportTargetCard'

type Phase = 'reasons' | 'note' | 'sent'

/** Reports a message or a user to the service's moderators. */
export function AbuseReportScreen() {
  const params = useLocalSearchParams()
  const [target] = useState(() => reportTargetOf(params))
  const [phase, setPhase] = useState<Phase>('reasons')
  const [reason, setReason] = useState<ReportReason | null>(null)
  const [note, setNote] = useState('')
  const { busy, run } = useBusy()
  const leave = useLeaveScreen()
  const insets = useSafeAreaInsets()
  // Whom the user has blocked already need not be offered for it in the end.
  useEffect(() => void loadBlocked(), [])

  return (
    <View style={[styles.screen, { paddingTop: insets.top }]}>
      <PageHeader
        title={t('abuse.title')}
        onBack={phase === 'note' && !busy ? () => setPhase('reasons') : undefined}
      />
      <FormScroll contentContainerStyle={{ paddingBottom: insets.bottom + 24 }}>
        <Moving key={phase} entering={swapIn} style={styles.page}>
          {phase === 'reasons' && (
            <>
              <ReportTargetCard {...target} />
              <ReportReasons
                onChoose={(chosen) => {
                  setReason(chosen)
                  setPhase('note')
                }}
              />
            </>
          )}
          {phase === 'note' && reason && (
            <ReportNote
              target={target}
              reason={reason}
              note={note}
              onNote={setNote}
              busy={busy}
              run={run}
              onSent={() => setPhase('sent')}
            />
          )}
          {phase === 'sent' && <ReportSent target={target} onClose={leave} />}
        </Moving>
      </FormScroll>
    </View>
  )
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bgPrimary },
  page: {
    width: '100%',
    maxWidth: 560,
    alignSelf: 'center',
    gap: 16,
    paddingHorizontal: 16,
    paddingTop: 8,
  },
})
