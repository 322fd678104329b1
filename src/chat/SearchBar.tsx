import { useEffect } from 'react'
import { StyleSheet, TextInput } from 'react-native'
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated'
import { detectDirection, dirStyle } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { Icon } from '@/ui/Icon'
import { timing } from '@/ui/motion'
import { colors, fonts } from '@/ui/theme'
import { HeaderButton } from './HeaderButton'
import type { ChatSearch } from './useChatSearch'

/** The search field under a chat's header. */
export function SearchBar({ search }: { search: ChatSearch }) {
  const { text, setText, close } = search
  // An entering animation would hide the field at first, and a hidden field takes no focus.
  const shown = useSharedValue(0)
  useEffect(() => shown.set(withTiming(1, timing.fadeIn)), [shown])
  const fade = useAnimatedStyle(() => ({ opacity: shown.get() }))
  return (
    <Animated.View style={[styles.bar, fade]}>
      <Icon name="search" size={17} color={colors.textMuted} />
      <TextInput
        autoFocus
        value={text}
        onChangeText={setText}
        placeholder={t('chat.searchHere')}
        placeholderTextColor={colors.textMuted}
        cursorColor={colors.accent}
        returnKeyType="search"
        autoCorrect={false}
        style={[styles.field, dirStyle(detectDirection(text))]}
      />
      <HeaderButton icon="close" size={18} label={t('common.close')} onPress={close} />
    </Animated.View>
  )
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    height: 40,
    marginHorizontal: 10,
    marginBottom: 8,
    paddingLeft: 12,
    borderRadius: 12,
    backgroundColor: colors.bgTertiary,
  },
  field: {
    flex: 1,
    minWidth: 0,
    height: 40,
    padding: 0,
    color: colors.textPrimary,
    fontFamily: fonts.regular,
    fontSize: 14.5,
  },
})
