import { Pressable, StyleSheet, Text, View } from 'react-native'
import { type DerivedValue, useAnimatedStyle } from 'react-native-reanimated'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { setLangPref, useLang } from '@/i18n/language'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { FadedView } from '@/ui/motion/FadedView'
import { colors, fonts, textStyles, whiteA } from '@/ui/theme'
import { LANG_SWITCH_H, LANG_SWITCH_TOP } from './spaceRules'

interface LangSwitchProps {
  keyboard: DerivedValue<number>
  keyboardShown: boolean
}

export function LangSwitch({ keyboard, keyboardShown }: LangSwitchProps) {
  const { top } = useSafeAreaInsets()
  const other = useLang() === 'fa' ? 'en' : 'fa'
  const name = t(other === 'en' ? 'lang.en' : 'lang.fa')
  const fade = useAnimatedStyle(() => ({ opacity: 1 - keyboard.get() }))
  return (
    <FadedView away={keyboardShown} pointerEvents="box-none" style={[styles.layer, fade]}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('auth.langSwitch', { lang: name })}
        hitSlop={8}
        onPress={() => setLangPref(other)}
        style={({ pressed }) => [
          styles.pill,
          { top: top + LANG_SWITCH_TOP, backgroundColor: whiteA(pressed ? 0.14 : 0.06) },
        ]}
      >
        <View style={styles.content}>
          <Icon name="globe" size={14} color={colors.textSecondary} />
          <Text maxFontSizeMultiplier={1.2} style={styles.name}>
            {name}
          </Text>
        </View>
      </Pressable>
    </FadedView>
  )
}

const styles = StyleSheet.create({
  layer: StyleSheet.absoluteFill,
  pill: {
    position: 'absolute',
    right: 14,
    height: LANG_SWITCH_H,
    justifyContent: 'center',
    paddingHorizontal: 12,
    borderRadius: LANG_SWITCH_H / 2,
    borderWidth: 1,
    borderColor: whiteA(0.08),
  },
  content: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  name: { ...textStyles.note, fontFamily: fonts.medium, color: colors.textSecondary },
})
