import { useLocalSearchParams } from 'expo-router'
import { useEffect, useState } from 'react'
import { StyleSheet } from 'react-native'
import { t } from '@/i18n/text'
import { loadBlocked } from '@/messaging/people/blocked'
import { swapIn } from '@/ui/motion/chatAnim'
import { Moving } from '@/ui/motion/Moving'
import { Page } from '@/ui/Page'
import { useBusy } from '@/ui/useBusy'
import { useLeaveScreen } from '@/ui/useLeaveScreen'
import { type ReportReason, reportTargetOf } from './abuseReportRules'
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
  // Whom the user has blocked already need not be offered for it in the end.
  useEffect(() => void loadBlocked(), [])

  return (
    <Page title={t('abuse.title')} onBack={phase === 'note' && !busy ? () => setPhase('reasons') : undefined}>
      <Moving key={phase} entering={swapIn} style={styles.phase}>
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
    </Page>
  )
}

const styles = StyleSheet.create({ phase: { gap: 16 } })
