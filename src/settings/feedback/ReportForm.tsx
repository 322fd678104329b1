import { StyleSheet, Text, View } from 'react-native'
import type { Feedback } from '@/core/protocol'
import { fieldDir } from '@/i18n/direction'
import { localDigits, t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { AppText } from '@/ui/text/AppText'
import { ErrorLine } from '@/ui/text/ErrorLine'
import { readingRow } from '@/ui/text/readingRow'
import { colors, fonts, textStyles } from '@/ui/theme'
import { useLeaveScreen } from '@/ui/useLeaveScreen'
import { Card } from '../kit/Card'
import { Choice } from '../kit/Choice'
import { FormButtons } from '../kit/FormButtons'
import { FormInput } from '../kit/FormInput'
import { Note } from '../kit/Note'
import { REPORT_MAX, reportLength } from './feedbackRules'

/** Room to see by how much a text is too long. */
const FIELD_MAX = REPORT_MAX + 200

interface ReportFormProps {
  kind: Feedback['kind']
  text: string
  busy: boolean
  error: string | null
  onKind: (kind: Feedback['kind']) => void
  onText: (text: string) => void
  onSend: () => void
}

export function ReportForm({ kind, text, busy, error, onKind, onText, onSend }: ReportFormProps) {
  const leave = useLeaveScreen()
  const count = reportLength(text)
  const isOver = count > REPORT_MAX
  const isIdea = kind === 'idea'
  const question = t(isIdea ? 'report.ideaLabel' : 'report.bugLabel')
  const kindIcon = (name: 'bug' | 'bulb', isSet: boolean) => (
    <Icon name={name} size={18} color={isSet ? colors.accent : colors.textMuted} />
  )
  return (
    <>
      <Note>{t('report.desc')}</Note>
      <Card title={t('report.kind')} padded>
        <Choice
          label={t('report.kind')}
          value={kind}
          options={[
            { value: 'bug', label: t('report.kindBug'), icon: kindIcon('bug', !isIdea) },
            { value: 'idea', label: t('report.kindIdea'), icon: kindIcon('bulb', isIdea) },
          ]}
          onChange={(next) => {
            if (!busy) onKind(next)
          }}
        />
      </Card>
      <Card title={question} padded>
        <View style={styles.form}>
          <FormInput
            multiline
            value={text}
            onChangeText={onText}
            editable={!busy}
            maxLength={FIELD_MAX}
            placeholder={t(isIdea ? 'report.ideaPh' : 'report.bugPh')}
            accessibilityLabel={question}
            direction={fieldDir(text)}
            style={styles.field}
          />
          <View style={[styles.foot, readingRow()]}>
            <AppText style={styles.note}>{t('report.attached')}</AppText>
            <Text style={[styles.count, isOver && styles.over]}>
              {`${localDigits(count)}/${localDigits(REPORT_MAX)}`}
            </Text>
          </View>
          <ErrorLine text={error} />
        </View>
      </Card>
      <FormButtons label={t('report.send')} busy={busy} disabled={isOver} onSend={onSend} onCancel={leave} />
    </>
  )
}

const styles = StyleSheet.create({
  form: { gap: 10 },
  field: { minHeight: 150 },
  foot: { alignItems: 'flex-start', gap: 12 },
  note: { ...textStyles.note, flex: 1, color: colors.textMuted },
  count: {
    ...textStyles.note,
    fontFamily: fonts.medium,
    color: colors.textMuted,
    fontVariant: ['tabular-nums'],
  },
  over: { color: colors.danger },
})
