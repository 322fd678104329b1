import { StyleSheet, View } from 'react-native'
import type { AuthOptions } from '@/core/protocol'
import { localDigits, t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { AppText } from '@/ui/text/AppText'
import { readingRow } from '@/ui/text/readingRow'
import { colors } from '@/ui/theme'
import { authColors, noteColors } from './authColors'
import { AuthNote } from './AuthNote'
import { authStyles, toneBox } from './authStyles'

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
  return (
    <View style={[styles.box, toneBox('green')]}>
      <View style={[styles.head, readingRow()]}>
        <Icon name="users" size={16} color={noteColors.green.icon} />
        <AppText style={[authStyles.noteTitle, authStyles.fill]}>
          {t('auth.placesLeft', { n: localDigits(left) })}
        </AppText>
      </View>
      <View style={[styles.track, readingRow()]}>
        <View style={[styles.share, { width: `${Math.min(100, Math.max(2, share))}%` }]} />
      </View>
      <AppText style={authStyles.muted}>{t('auth.placesAfter')}</AppText>
    </View>
  )
}

const styles = StyleSheet.create({
  box: { gap: 8, marginBottom: 18, padding: 14, borderRadius: 16, borderWidth: 1 },
  head: { alignItems: 'center', gap: 8 },
  track: { height: 6, borderRadius: 3, overflow: 'hidden', backgroundColor: authColors.track },
  share: { height: 6, borderRadius: 3, backgroundColor: colors.accent },
})
