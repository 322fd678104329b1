import { Pressable, StyleSheet, Text, View } from 'react-native'
import { langDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { textAt } from '@/ui/textAt'
import { colors, fonts } from '@/ui/theme'
import { WORLD_FIRE } from './worldAccess'

/** The way from a server into its 3D room. */
export function WorldEntryRow({ onPress }: { onPress: () => void }) {
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && { backgroundColor: colors.chHover }]}
    >
      <Icon name="globe" size={20} color={WORLD_FIRE} />
      <Text numberOfLines={1} style={[styles.label, textAt('left', langDir())]}>
        {t('world.entry')}
      </Text>
      <View style={styles.tag}>
        <Text style={styles.tagText}>{t('world.beta')}</Text>
      </View>
    </Pressable>
  )
}

const styles = StyleSheet.create({
  row: {
    height: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    marginHorizontal: 8,
    paddingHorizontal: 10,
    borderRadius: 6,
  },
  label: { flex: 1, color: colors.textPrimary, fontFamily: fonts.medium, fontSize: 15, lineHeight: 24 },
  tag: {
    paddingHorizontal: 7,
    borderRadius: 9,
    borderWidth: 1,
    borderColor: WORLD_FIRE,
  },
  tagText: { color: WORLD_FIRE, fontFamily: fonts.semibold, fontSize: 10, lineHeight: 17 },
})
