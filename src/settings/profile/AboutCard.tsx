import { StyleSheet, Text, View } from 'react-native'
import type { User } from '@/core/protocol'
import { fieldDir } from '@/i18n/direction'
import { localDigits, t } from '@/i18n/text'
import { BusyButton } from '@/ui/BusyButton'
import { readingRow } from '@/ui/text/readingRow'
import { colors, textStyles } from '@/ui/theme'
import { Card } from '../kit/Card'
import { FormInput } from '../kit/FormInput'
import { Label } from '../kit/Label'
import { BIO_MAX, DISPLAY_NAME_MAX, type ProfileEdits } from './profileRules'

interface AboutCardProps {
  user: User
  edits: ProfileEdits
  onEdit: (change: Partial<ProfileEdits>) => void
  canSave: boolean
  saving: boolean
  onSave: () => void
}

/** The name that others see, and a few words about the user. */
export function AboutCard({ user, edits, onEdit, canSave, saving, onSave }: AboutCardProps) {
  const name = edits.name ?? user.displayName ?? ''
  const about = edits.about ?? user.bio ?? ''
  return (
    <Card padded>
      <View style={styles.form}>
        <Label>{t('profile.displayName')}</Label>
        <FormInput
          value={name}
          onChangeText={(text) => onEdit({ name: text })}
          maxLength={DISPLAY_NAME_MAX}
          placeholder={t('profile.displayName')}
          accessibilityLabel={t('profile.displayName')}
          direction={fieldDir(name)}
        />
        <View style={[styles.head, readingRow()]}>
          <Label>{t('profile.aboutMe')}</Label>
          <Text style={styles.count}>{`${localDigits(about.length)}/${localDigits(BIO_MAX)}`}</Text>
        </View>
        <FormInput
          multiline
          value={about}
          onChangeText={(text) => onEdit({ about: text })}
          maxLength={BIO_MAX}
          placeholder={t('profile.aboutPh')}
          accessibilityLabel={t('profile.aboutMe')}
          direction={fieldDir(about)}
        />
        <BusyButton label={t('common.save')} busy={saving} disabled={!canSave} onPress={onSave} />
      </View>
    </Card>
  )
}

const styles = StyleSheet.create({
  form: { gap: 8 },
  head: { alignItems: 'center', justifyContent: 'space-between', marginTop: 6 },
  count: { ...textStyles.note, color: colors.textMuted, fontVariant: ['tabular-nums'] },
})
