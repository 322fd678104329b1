import { Image, StyleSheet, View } from 'react-native'
import { langDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { PressScale } from '@/ui/motion/PressScale'
import { AppText } from '@/ui/text/AppText'
import { OneLine } from '@/ui/text/OneLine'
import { textAt } from '@/ui/text/textAt'
import { colors, fonts, textStyles, washes } from '@/ui/theme'
import { WORLD_FIRE } from '../worldAccess'

/** Leads from a server into its world. */
export function WorldEntryRow({ onPress }: { onPress: () => void }) {
  return (
    // Browsers give a button that stands alone no more than its own width.
    <View style={styles.place}>
      <PressScale
        accessibilityRole="button"
        accessibilityLabel={t('world.entry')}
        onPress={onPress}
        style={styles.row}
      >
        {({ pressed }) => (
          <>
            <Image
              source={require('../../../assets/world/camp.webp')}
              resizeMode="cover"
              style={[styles.picture, pressed && styles.pressed]}
            />
            <Icon name="flame" size={19} color={WORLD_FIRE} />
            <OneLine style={[styles.name, textAt('left', langDir())]}>{t('world.entry')}</OneLine>
            <View style={styles.tag}>
              <AppText allowFontScaling={false} style={styles.tagText}>
                {t('world.beta')}
              </AppText>
            </View>
          </>
        )}
      </PressScale>
    </View>
  )
}

const styles = StyleSheet.create({
  place: { paddingHorizontal: 8, paddingBottom: 6 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    height: 44,
    paddingHorizontal: 12,
    borderRadius: 12,
    overflow: 'hidden',
    backgroundColor: colors.bgTertiary,
  },
  picture: { ...StyleSheet.absoluteFill, width: '100%', height: '100%', opacity: 0.38 },
  pressed: { opacity: 0.6 },
  name: { ...textStyles.label, fontFamily: fonts.semibold, flex: 1, color: colors.textHeading },
  tag: { paddingHorizontal: 8, paddingVertical: 3, borderRadius: 8, backgroundColor: washes.onPicture },
  tagText: { ...textStyles.tiny, color: colors.textPrimary },
})
