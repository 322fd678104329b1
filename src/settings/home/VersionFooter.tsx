import { StyleSheet, Text, View } from 'react-native'
import { useAppUpdate } from '@/core/device/updateChecks'
import { SERVER_URL } from '@/core/service/serviceAddress'
import { startUpdate } from '@/home/UpdateBanner'
import { dirStyle, isolateLtr } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { buildInfo } from '@/platform/device/buildInfo'
import { PressScale } from '@/ui/motion/PressScale'
import { AppText } from '@/ui/text/AppText'
import { colors, fonts, textStyles } from '@/ui/theme'

export function VersionFooter() {
  const offer = useAppUpdate((state) => state.offer)
  const ready = offer?.kind === 'play' ? 'settings.updateAvailablePlay' : 'settings.updateAvailable'
  return (
    <View style={styles.footer}>
      <AppText style={styles.text}>
        {t('settings.versionLine', { version: isolateLtr(buildInfo.version) })}
      </AppText>
      <Text style={[styles.text, dirStyle('ltr')]}>{SERVER_URL.replace(/^https?:\/\//, '')}</Text>
      {offer && (
        <PressScale accessibilityRole="link" hitSlop={8} onPress={() => void startUpdate()}>
          <AppText style={styles.link}>{t(ready, { version: isolateLtr(offer.release.version) })}</AppText>
        </PressScale>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  footer: { alignItems: 'center', gap: 4, paddingTop: 4 },
  text: { ...textStyles.note, color: colors.textMuted, textAlign: 'center' },
  link: {
    ...textStyles.note,
    fontFamily: fonts.medium,
    marginTop: 4,
    color: colors.accent,
    textAlign: 'center',
  },
})
