import { useFocusEffect } from 'expo-router'
import { useCallback, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { dismissUpdate, openUpdate, updateBannerShownNow, useAppUpdate } from '@/core/device/updateChecks'
import { isolateLtr, langDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { IconButton } from '@/ui/IconButton'
import { PressScale } from '@/ui/motion/PressScale'
import { AppText } from '@/ui/text/AppText'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { colors, fonts, textStyles } from '@/ui/theme'
import { toast } from '@/ui/toast/toast'

const TEXTS = {
  apk: { sub: 'settings.updateSub', action: 'settings.updateDownload' },
  play: { sub: 'settings.updateSubPlay', action: 'settings.updatePlay' },
} as const

export async function startUpdate(): Promise<void> {
  if (!(await openUpdate())) toast(t('settings.updateOpenFailed'))
}

/** Offers a newer version of the app. */
export function UpdateBanner() {
  const offer = useAppUpdate((state) => state.offer)
  // It comes only together with the screen: later it would push the list away from under a finger.
  const [isDue, setDue] = useState(updateBannerShownNow)
  useFocusEffect(useCallback(() => setDue(updateBannerShownNow()), []))
  if (!offer || !isDue) return null

  const putAside = () => {
    dismissUpdate()
    setDue(false)
  }
  const { sub, action } = TEXTS[offer.kind]
  return (
    <View style={styles.banner}>
      <View style={styles.icon}>
        <Icon name="download" size={18} color={colors.accent} />
      </View>
      <View style={styles.words}>
        <OneLine style={[styles.title, textAt('left', langDir())]}>{t('settings.updateTitle')}</OneLine>
        <AppText numberOfLines={2} side="left" style={styles.details}>
          {t(sub, { version: isolateLtr(offer.release.version) })}
        </AppText>
      </View>
      <View style={styles.buttons}>
        <PressScale accessibilityRole="button" onPress={() => void startUpdate()} style={styles.button}>
          <AppText maxFontSizeMultiplier={1.2} style={styles.buttonText}>
            {t(action)}
          </AppText>
        </PressScale>
        <IconButton
          icon="close"
          label={t('settings.updateLater')}
          size={18}
          color={colors.textMuted}
          onPress={putAside}
        />
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  banner: {
    flexDirection: 'row',
    // On a narrow screen the buttons stand below the words.
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: 8,
    marginHorizontal: 12,
    marginTop: 8,
    padding: 10,
    borderRadius: 16,
    backgroundColor: colors.bgTertiary,
  },
  icon: {
    alignItems: 'center',
    justifyContent: 'center',
    width: 32,
    height: 32,
    borderRadius: 16,
    backgroundColor: colors.accentSoft,
  },
  words: { flexGrow: 1, flexShrink: 1, flexBasis: 180 },
  title: { ...textStyles.note, fontFamily: fonts.semibold, color: colors.textHeading },
  details: { ...textStyles.hint, color: colors.textSecondary },
  buttons: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  button: {
    justifyContent: 'center',
    height: 32,
    paddingHorizontal: 11,
    borderRadius: 10,
    backgroundColor: colors.accent,
  },
  buttonText: { ...textStyles.note, fontFamily: fonts.bold, color: colors.bgPrimary },
})
