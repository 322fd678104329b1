import { StyleSheet, Text, View } from 'react-native'
import type { AuthOptions } from '@/core/protocol'
import { dirStyle } from '@/i18n/direction'
import { localDigits, t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { readingRow } from '@/ui/text/readingRow'
import { colors } from '@/ui/theme'
import { authColors, noteColors } from './authColors'
import { AuthNote } from './AuthNote'
import { authStyles, formDir, toneBox } from './authStyles'

/** How many may still sign up without an invitation. */
export function SignupPlaces({ signup }: { signup: AuthOptions['signup'] | null }) {
  if (!signup || signup.limit == null) return null
  const left = Math.max(0, Number(signup.remaining) || 0)
  if (signup.invitesOnly || left === 0)
    return (
      <AuthNote
        tone="violet"
        icon="gift"
        title={t('auth.invitesOnlyTitle')}
        text={t('auth.invitesOnlyLogin')}
      />
    )
  const share = Math.round((left / Math.max(1, Number(signup.limit))) * 100)
  const direction = dirStyle(formDir())
  return (
    <View style={[styles.box, toneBox('green')]}>
      <View style={[styles.head, readingRow()]}>
        <Icon name="users" size={16} color={noteColors.green.icon} />
        <Text style={[authStyles.noteTitle, authStyles.fill, direction]}>
          {t('auth.placesLeft', { n: localDigits(left) })}
        </Text>
      </View>
      <View style={[styles.track, readingRow()]}>
        <View style={[styles.share, { width: `${Math.min(100, Math.max(2, share))}%` }]} />
      </View>
      <Text style={[authStyles.muted, direction]}>{t('auth.placesAfter')}</Text>
    </View>
  )
}

const styles = StyleSheet.create({
  box: { gap: 8, marginBottom: 18, padding: 14, borderRadius: 16, borderWidth: 1 },
  head: { alignItems: 'center', gap: 8 },
  track: { height: 6, borderRadius: 3, overflow: 'hidden', backgroundColor: authColors.track },
  share: { height: 6, borderRadius: 3, backgroundColor: colors.accent },
})
