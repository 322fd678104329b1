import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import type { Feedback } from '@/core/protocol'
import { api } from '@/core/service/api'
import { t, tRaw } from '@/i18n/text'
import { buildInfo } from '@/platform/device/buildInfo'
import { BusyButton } from '@/ui/BusyButton'
import { Icon } from '@/ui/Icon'
import { AppText } from '@/ui/text/AppText'
import { colors, textStyles } from '@/ui/theme'
import { useBusy } from '@/ui/useBusy'
import { useLeaveScreen } from '@/ui/useLeaveScreen'
import { SettingsPage } from '../kit/SettingsPage'
import { TabBar } from '../kit/TabBar'
import { REPORT_MAX, REPORT_MIN, reportClient, feedbackErrorKey, reportLength } from './feedbackRules'
import { MyReports } from './MyReports'
import { ReportForm } from './ReportForm'

type Tab = 'new' | 'mine'

function Thanks({ onMine }: { onMine: () => void }) {
  const leave = useLeaveScreen()
  return (
    <View style={styles.thanks} aria-live="polite">
      <View style={styles.badge}>
        <Icon name="check" size={30} color={colors.accent} />
      </View>
      <AppText style={styles.title}>{t('report.thanks')}</AppText>
      <AppText style={styles.body}>{t('report.thanksBody')}</AppText>
      <BusyButton label={t('common.close')} onPress={leave} style={styles.wide} />
      <BusyButton look="quiet" label={t('report.seeMine')} onPress={onMine} style={styles.wide} />
    </View>
  )
}

/** Tells the staff what is wrong with the app, or what it lacks. */
export function ReportScreen() {
  const [tab, setTab] = useState<Tab>('new')
  const [kind, setKind] = useState<Feedback['kind']>('bug')
  const [text, setText] = useState('')
  const { busy, run } = useBusy()
  const [isSent, setSent] = useState(false)
  const [error, setError] = useState<string | null>(null)

  const send = () =>
    run(async () => {
      const length = reportLength(text)
      if (length > REPORT_MAX) return
      if (length < REPORT_MIN) return setError(t('report.tooShort'))
      setError(null)
      try {
        const client = reportClient(buildInfo.version, buildInfo.versionCode || null)
        await api.sendFeedback({ kind, text: text.trim(), page: 'settings', client })
        setSent(true)
      } catch (failure) {
        setError(tRaw(feedbackErrorKey(failure)))
      }
    })

  const showMine = () => {
    setSent(false)
    setText('')
    setTab('mine')
  }

  return (
    <SettingsPage title={t('report.title')}>
      {isSent ? (
        <Thanks onMine={showMine} />
      ) : (
        <>
          <TabBar
            value={tab}
            tabs={[
              { value: 'new', label: t('report.newTab') },
              { value: 'mine', label: t('report.mineTab') },
            ]}
            disabled={busy}
            onChange={setTab}
          />
          {tab === 'mine' ? (
            <MyReports onNew={() => setTab('new')} />
          ) : (
            <ReportForm
              kind={kind}
              text={text}
              busy={busy}
              error={error}
              onKind={(next) => {
                setKind(next)
                setError(null)
              }}
              onText={(next) => {
                setText(next)
                setError(null)
              }}
              onSend={() => void send()}
            />
          )}
        </>
      )}
    </SettingsPage>
  )
}

const styles = StyleSheet.create({
  thanks: { alignItems: 'center', gap: 12, paddingVertical: 40 },
  badge: {
    width: 68,
    height: 68,
    borderRadius: 34,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.accentSoft,
  },
  title: { ...textStyles.display, color: colors.textHeading },
  body: { ...textStyles.body, marginBottom: 12, color: colors.textMuted, textAlign: 'center' },
  wide: { alignSelf: 'stretch' },
})
