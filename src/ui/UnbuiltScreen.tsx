import { useRouter } from 'expo-router'
import { Pressable, StyleSheet, Text, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { dirStyle, langDir } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { Icon } from './Icon'
import { colors, fonts } from './theme'

/** Stands where a screen is still missing: says which one, and leads back. */
export function UnbuiltScreen({ title }: { title: string }) {
  const router = useRouter()
  const insets = useSafeAreaInsets()
  const back = () => (router.canGoBack() ? router.back() : router.replace('/'))
  const direction = dirStyle(langDir())

  return (
    <View style={[styles.screen, { paddingTop: insets.top }]}>
      <View style={styles.bar}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t('common.back')}
          hitSlop={8}
          onPress={back}
          style={({ pressed }) => [styles.back, pressed && styles.pressed]}
        >
          <Icon name="back" size={24} color={colors.textPrimary} />
        </Pressable>
        <Text accessibilityRole="header" numberOfLines={1} style={[styles.title, direction]}>
          {title}
        </Text>
      </View>
      <View style={styles.body}>
        <Text style={[styles.note, direction]}>{t('toast.comingSoon')}</Text>
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bgPrimary },
  bar: { flexDirection: 'row', alignItems: 'center', height: 56, paddingHorizontal: 8, gap: 4 },
  back: { width: 40, height: 40, borderRadius: 20, alignItems: 'center', justifyContent: 'center' },
  pressed: { backgroundColor: colors.bgHover },
  title: { flex: 1, color: colors.textHeading, fontFamily: fonts.bold, fontSize: 18, textAlign: 'left' },
  body: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 32, paddingBottom: 96 },
  note: {
    color: colors.textMuted,
    fontFamily: fonts.regular,
    fontSize: 15,
    lineHeight: 24,
    textAlign: 'center',
  },
})
