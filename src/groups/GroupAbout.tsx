import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { api } from '@/core/service/api'
import { apiErrorText } from '@/core/service/serverErrorText'
import { dirStyle, langDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import {
  aboutChanged,
  aboutLength,
  aboutToSend,
  aboutTooLong,
  GROUP_ABOUT_MAX,
} from '@/messaging/chats/groupAboutRules'
import { FormField } from '@/ui/fields/FormField'
import { Icon } from '@/ui/Icon'
import { IconButton } from '@/ui/IconButton'
import { FormDialog } from '@/ui/layers/FormDialog'
import { useFormRequest } from '@/ui/layers/useFormRequest'
import { PressScale } from '@/ui/motion/PressScale'
import { AppText } from '@/ui/text/AppText'
import { OneLine } from '@/ui/text/OneLine'
import { readingRow } from '@/ui/text/readingRow'
import { readingSide, textAt } from '@/ui/text/textAt'
import { WrittenText } from '@/ui/text/WrittenText'
import { colors, fonts, textStyles } from '@/ui/theme'
import { toast } from '@/ui/toast/toast'

/** In code units, of which a character may take two: the field must never cut what the service allows. */
const FIELD_MAX = 2 * GROUP_ABOUT_MAX + 20

interface GroupAboutProps {
  conversationId: number
  about: string | null
  canEdit: boolean
  onSaved: (about: string | null) => void
}

/** What a group says about itself. */
export function GroupAbout({ conversationId, about, canEdit, onSaved }: GroupAboutProps) {
  const [isOpen, setOpen] = useState(false)
  const [typed, setTyped] = useState('')
  const request = useFormRequest()
  const open = () => {
    request.reset()
    setTyped(about ?? '')
    setOpen(true)
  }
  const close = () => {
    request.reset()
    setOpen(false)
  }

  const save = async () => {
    if (aboutTooLong(typed)) return request.setError(t('group.aboutTooLong', { n: GROUP_ABOUT_MAX }))
    if (!aboutChanged(typed, about)) return close()
    const description = aboutToSend(typed)
    const sent = await request.send(
      () => api.editGroup(conversationId, { description }),
      (failure) => apiErrorText(failure, t('group.aboutFailed')),
    )
    if (!sent) return
    onSaved(sent.answer.description === undefined ? description : sent.answer.description || null)
    toast(t('group.aboutSaved'), '✅')
    if (sent.isOpen) close()
  }

  const isTooLong = aboutTooLong(typed)
  return (
    <>
      <Card about={about} onEdit={canEdit ? open : undefined} />
      <FormDialog
        visible={isOpen}
        title={t(about ? 'group.aboutEdit' : 'group.aboutAdd')}
        submitLabel={t('common.save')}
        error={request.error}
        submitting={request.submitting}
        canSubmit={!isTooLong}
        onSubmit={() => void save()}
        onClose={close}
      >
        <View>
          <FormField
            value={typed}
            onChangeText={setTyped}
            placeholder={t('group.aboutPh')}
            accessibilityLabel={t('group.about')}
            maxLength={FIELD_MAX}
            multiline
            autoFocus
            style={styles.field}
          />
          <AppText style={[styles.count, isTooLong && styles.tooLong]}>
            {t('group.aboutCount', { n: aboutLength(typed), max: GROUP_ABOUT_MAX })}
          </AppText>
        </View>
      </FormDialog>
    </>
  )
}

function Card({ about, onEdit }: { about: string | null; onEdit?: () => void }) {
  if (!about) {
    if (!onEdit) return null
    return (
      <PressScale accessibilityRole="button" scaleTo={0.98} onPress={onEdit} style={styles.add}>
        <Icon name="info" size={16} color={colors.textMuted} />
        <OneLine style={[styles.addText, dirStyle(langDir())]}>{t('group.aboutAdd')}</OneLine>
      </PressScale>
    )
  }
  return (
    <View style={styles.card}>
      <View style={[styles.line, readingRow()]}>
        <Icon name="info" size={15} color={colors.textMuted} />
        <OneLine style={[styles.label, textAt(readingSide(), langDir())]}>{t('group.about')}</OneLine>
        {onEdit && (
          <IconButton
            icon="edit"
            label={t('group.aboutEdit')}
            size={16}
            color={colors.accent}
            onPress={onEdit}
          />
        )}
      </View>
      <WrittenText selectable style={styles.about}>
        {about}
      </WrittenText>
    </View>
  )
}

const styles = StyleSheet.create({
  card: {
    alignSelf: 'stretch',
    gap: 4,
    marginTop: 16,
    marginHorizontal: 16,
    paddingVertical: 10,
    paddingHorizontal: 14,
    borderRadius: 14,
    backgroundColor: colors.bgSecondary,
  },
  line: { alignItems: 'center', gap: 7 },
  label: {
    ...textStyles.note,
    fontFamily: fonts.medium,
    flex: 1,
    color: colors.textMuted,
  },
  about: { ...textStyles.body, color: colors.textPrimary },
  add: {
    alignSelf: 'stretch',
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    height: 40,
    marginTop: 16,
    marginHorizontal: 16,
    paddingHorizontal: 12,
    borderWidth: 1,
    borderStyle: 'dashed',
    borderColor: colors.border,
    borderRadius: 12,
  },
  addText: { ...textStyles.note, fontFamily: fonts.medium, flexShrink: 1, color: colors.textMuted },
  field: { height: 120, lineHeight: 21 },
  count: { ...textStyles.hint, marginTop: 6, color: colors.textMuted },
  tooLong: { color: colors.danger },
})
