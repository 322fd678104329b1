import { StyleSheet, View } from 'react-native'
import { t } from '@/i18n/text'
import { links } from '@/platform/otherApps/links'
import type { GalleryAccess } from '@/platform/types'
import { Icon } from '@/ui/Icon'
import { PressScale } from '@/ui/motion/PressScale'
import { AppText } from '@/ui/text/AppText'
import { colors, fonts, textStyles } from '@/ui/theme'

interface AccessCardProps {
  access: GalleryAccess
  onAllow: () => void
  onSystemPicker: () => void
}

/** Stands in the gallery's place where the app may not see it. */
export function GalleryAccessCard({ access: { state, canAsk }, onAllow, onSystemPicker }: AccessCardProps) {
  return (
    <View style={styles.card}>
      <View style={styles.sign}>
        <Icon name="image" size={30} color={colors.accent} />
      </View>
      {state === 'none' && (
        <>
          <AppText style={styles.title}>{t('gallery.askTitle')}</AppText>
          <AppText style={styles.body}>{t(canAsk ? 'gallery.askBody' : 'gallery.deniedBody')}</AppText>
          <PressScale
            accessibilityRole="button"
            onPress={canAsk ? onAllow : () => void links.openAppSettings().catch(() => {})}
            style={styles.button}
          >
            <AppText style={styles.buttonText}>
              {t(canAsk ? 'gallery.allow' : 'gallery.openSettings')}
            </AppText>
          </PressScale>
        </>
      )}
      <PressScale accessibilityRole="button" onPress={onSystemPicker} style={styles.link}>
        <AppText style={styles.linkText}>{t('gallery.systemPicker')}</AppText>
      </PressScale>
    </View>
  )
}

const styles = StyleSheet.create({
  card: { alignItems: 'center', paddingHorizontal: 28, paddingTop: 26 },
  sign: {
    width: 64,
    height: 64,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 32,
    backgroundColor: colors.accentSoft,
  },
  title: { ...textStyles.heading, marginTop: 14, color: colors.textHeading },
  body: { ...textStyles.note, marginTop: 6, color: colors.textSecondary, textAlign: 'center' },
  button: {
    alignSelf: 'stretch',
    alignItems: 'center',
    marginTop: 16,
    paddingVertical: 13,
    borderRadius: 14,
    backgroundColor: colors.accent,
  },
  buttonText: { ...textStyles.label, fontFamily: fonts.bold, color: colors.composerOnAccent },
  link: { marginTop: 8, padding: 10 },
  linkText: { ...textStyles.body, fontFamily: fonts.medium, color: colors.link },
})
