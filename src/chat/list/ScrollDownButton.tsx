import { memo, useEffect } from 'react'
import { StyleSheet, View } from 'react-native'
import { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated'
import { RollingNumber } from '@/chat/RollingNumber'
import { t, tp } from '@/i18n/text'
import { IconButton } from '@/ui/IconButton'
import { popIn, popOut } from '@/ui/motion/chatAnim'
import { FadedView } from '@/ui/motion/FadedView'
import { duration, easing } from '@/ui/motion/motion'
import { MotionScope, Moving } from '@/ui/motion/Moving'
import { colors, fonts, shadows, textStyles } from '@/ui/theme'

const SIZE = 44
const MOST = 999

interface ScrollDownButtonProps {
  show: boolean
  /** Messages that came while the newest end was out of view. */
  count: number
  /** Something lies over the list. */
  hidden: boolean
  onPress: () => void
}

export const ScrollDownButton = memo(function ScrollDownButton({
  show,
  count,
  hidden,
  onPress,
}: ScrollDownButtonProps) {
  const visible = show && !hidden
  const shown = useSharedValue(visible ? 1 : 0)
  useEffect(() => {
    const ms = visible ? 280 : duration.short
    shown.set(withTiming(visible ? 1 : 0, { duration: ms, easing: easing.decel }))
  }, [visible, shown])
  const style = useAnimatedStyle(() => ({
    opacity: shown.get(),
    transform: [{ translateY: 22 * (1 - shown.get()) }, { scale: 0.7 + 0.3 * shown.get() }],
  }))
  const news = count > 0 ? `, ${tp('chat.newMessages', count)}` : ''
  return (
    <FadedView away={!visible} pointerEvents="box-none" style={[styles.place, style]}>
      <IconButton
        icon="chevron-down"
        label={t('chat.scrollToBottom') + news}
        size={22}
        color={colors.textPrimary}
        testID="scroll-down"
        onPress={onPress}
        style={styles.button}
      />
      <MotionScope>
        {count > 0 && (
          <Moving entering={popIn} exiting={popOut} style={styles.badgePlace}>
            <View style={styles.badge}>
              <RollingNumber value={Math.min(count, MOST)} lineHeight={14} fixed style={styles.count} />
            </View>
          </Moving>
        )}
      </MotionScope>
    </FadedView>
  )
})

const styles = StyleSheet.create({
  place: { position: 'absolute', right: 12, bottom: 12, width: SIZE, height: SIZE },
  button: {
    width: SIZE,
    height: SIZE,
    borderWidth: 1,
    borderColor: colors.border,
    borderRadius: SIZE / 2,
    backgroundColor: colors.bgTertiary,
    boxShadow: shadows.menu,
  },
  badgePlace: {
    position: 'absolute',
    top: -7,
    left: -20,
    right: -20,
    alignItems: 'center',
    pointerEvents: 'none',
  },
  badge: {
    minWidth: 20,
    height: 20,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 6,
    borderRadius: 10,
    backgroundColor: colors.accent,
  },
  count: { ...textStyles.tiny, fontFamily: fonts.bold, color: colors.composerOnAccent },
})
