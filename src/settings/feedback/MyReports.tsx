import { useCallback, useEffect, useRef, useState } from 'react'
import { ActivityIndicator, StyleSheet, View } from 'react-native'
import type { Feedback } from '@/core/protocol'
import { api } from '@/core/service/api'
import { serviceNow } from '@/core/serviceTime'
import { formatDateSeparator } from '@/i18n/format'
import { t } from '@/i18n/text'
import { BusyButton } from '@/ui/BusyButton'
import { Icon } from '@/ui/Icon'
import { LoadFailed } from '@/ui/LoadFailed'
import { AppText } from '@/ui/text/AppText'
import { readingRow } from '@/ui/text/readingRow'
import { readingSide } from '@/ui/text/textAt'
import { WrittenText } from '@/ui/text/WrittenText'
import { colors, fonts, textStyles } from '@/ui/theme'
import {
  type FeedbackTone,
  feedbackStatus,
  feedbackTone,
  mergeFeedback,
  readFeedbackItems,
} from './feedbackRules'

const TONES: Record<FeedbackTone, { ground: string; text: string }> = {
  good: { ground: colors.accentSoft, text: colors.accent },
  bad: { ground: colors.dangerSoft, text: colors.dangerText },
  wait: { ground: colors.busySoft, text: colors.busy },
  done: { ground: colors.bgTertiary, text: colors.textSecondary },
}

interface Reports {
  list: Feedback[] | null
  hasMore: boolean
  busy: boolean
  hasFailed: boolean
}

/** One load at a time; a page that does not come leaves what is there. */
function useReports() {
  const [reports, setReports] = useState<Reports>({
    list: null,
    hasMore: false,
    busy: false,
    hasFailed: false,
  })
  const isLoading = useRef(false)
  const load = useCallback(async (before?: number): Promise<void> => {
    if (isLoading.current) return
    isLoading.current = true
    setReports((held) => ({ ...held, busy: true, hasFailed: false }))
    const page = await api.myFeedback(before).catch(() => null)
    isLoading.current = false
    setReports(({ list, hasMore }) => ({
      list: mergeFeedback(list ?? [], readFeedbackItems(page?.items)),
      hasMore: page ? Boolean(page.more) : hasMore,
      busy: false,
      hasFailed: page === null,
    }))
  }, [])
  useEffect(() => {
    void load()
  }, [load])
  return { ...reports, load }
}

function ReportCard({ item }: { item: Feedback }) {
  const { kind, text, createdAt, reply } = item
  const status = feedbackStatus(item)
  const tone = TONES[feedbackTone(status)]
  const isIdea = kind === 'idea'
  const side = readingSide()
  const stripe = side === 'right' ? { borderRightWidth: 3 } : { borderLeftWidth: 3 }
  return (
    <View style={styles.card}>
      <View style={[styles.head, readingRow()]}>
        <Icon name={isIdea ? 'bulb' : 'bug'} size={16} color={colors.textSecondary} />
        <AppText style={styles.kind}>{t(isIdea ? 'report.kindIdea' : 'report.kindBug')}</AppText>
        <AppText style={styles.date}>{formatDateSeparator(createdAt, serviceNow())}</AppText>
        <View style={styles.fill} />
        <View style={[styles.chip, { backgroundColor: tone.ground }]}>
          <AppText style={[styles.chipText, { color: tone.text }]}>{t(`report.st.${status}`)}</AppText>
        </View>
      </View>
      <WrittenText numberOfLines={6} side={side} style={styles.text}>
        {text}
      </WrittenText>
      {reply ? (
        <View style={[styles.reply, stripe, { borderColor: tone.text }]}>
          <AppText style={styles.team}>{t('report.teamReply')}</AppText>
          <WrittenText side={side} style={styles.text}>
            {reply}
          </WrittenText>
        </View>
      ) : null}
    </View>
  )
}

/** What the user told the staff so far, and what came of it. `onNew` leads to writing. */
export function MyReports({ onNew }: { onNew: () => void }) {
  const { list, hasMore, busy, hasFailed, load } = useReports()
  if (list === null || (list.length === 0 && busy)) {
    return (
      <ActivityIndicator color={colors.accent} accessibilityLabel={t('report.loading')} style={styles.wait} />
    )
  }
  if (list.length === 0) {
    if (hasFailed) return <LoadFailed text={t('report.mineFailed')} onRetry={() => void load()} />
    return (
      <View style={styles.empty}>
        <AppText style={styles.title}>{t('report.mineEmpty')}</AppText>
        <AppText style={styles.body}>{t('report.mineEmptyBody')}</AppText>
        <BusyButton label={t('report.newTab')} onPress={onNew} />
      </View>
    )
  }
  return (
    <View style={styles.list}>
      {list.map((item) => (
        <ReportCard key={item.id} item={item} />
      ))}
      {(hasMore || hasFailed) && (
        <BusyButton
          look="quiet"
          label={t(hasFailed ? 'report.retry' : 'report.more')}
          busy={busy}
          onPress={() => void load(list.at(-1)?.id)}
        />
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  wait: { padding: 32 },
  empty: { alignItems: 'center', gap: 12, paddingVertical: 32 },
  title: { ...textStyles.heading, color: colors.textHeading, textAlign: 'center' },
  body: {
    ...textStyles.note,
    color: colors.textMuted,
    textAlign: 'center',
  },
  list: { gap: 12 },
  card: {
    gap: 10,
    padding: 14,
    borderWidth: 1,
    borderColor: colors.borderSubtle,
    borderRadius: 16,
    backgroundColor: colors.bgSecondary,
  },
  head: { alignItems: 'center', gap: 7 },
  kind: { ...textStyles.note, fontFamily: fonts.medium, color: colors.textSecondary },
  date: { ...textStyles.note, color: colors.textMuted },
  fill: { flex: 1 },
  chip: { paddingHorizontal: 9, paddingVertical: 3, borderRadius: 9 },
  chipText: { ...textStyles.hint, fontFamily: fonts.medium },
  text: { ...textStyles.body, color: colors.textPrimary },
  reply: { gap: 4, padding: 10, borderRadius: 6, backgroundColor: colors.bgTertiary },
  team: { ...textStyles.hint, fontFamily: fonts.medium, color: colors.textMuted },
})
