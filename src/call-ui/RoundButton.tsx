import { type ReactNode, useEffect } from 'react'
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native'
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated'
import { easing } from '@/ui/motion/motion'
import { PressScale } from '@/ui/motion/PressScale'
import { colors, fonts, lineGrowth, textStyles, whiteA } from '@/ui/theme'

/** On narrower screens the five of a call would touch each other. */
const NARROW = 340
const SWITCH = { duration: 180, easing: easing.outQuint }

interface RoundButtonProps {
  label: string
  /** When it should differ from the label. */
  a11yLabel?: string
  children?: ReactNode
  /** Of a switch, in place of children: off, and on. */
  icons?: [ReactNode, ReactNode]
  active?: boolean
  /** What it asked for is on its way. */
  busy?: boolean
  /** Fills the circle. */
  color?: string
  big?: boolean
  onPress: () => void
  onPressIn?: () => void
}

/** A button of a call, with its name under it. */
export function RoundButton(props: RoundButtonProps) {
  const { label, a11yLabel = label, color = whiteA(0.08), icons, children } = props
  const { active = false, busy = false, big = false, onPress, onPressIn } = props
  const usual = useWindowDimensions().width < NARROW ? 52 : 58
  const size = big ? 70 : usual
  return (
    <View style={[styles.button, { width: big ? 84 : 60 }, busy && styles.busy]}>
      <PressScale
        scaleTo={0.9}
        accessibilityRole="button"
        accessibilityLabel={a11yLabel}
        aria-pressed={icons && active}
        aria-busy={busy}
        accessibilityState={icons && { selected: active }}
        onPress={onPress}
        onPressIn={onPressIn}
        style={[styles.circle, { width: size, height: size, borderRadius: size / 2, backgroundColor: color }]}
      >
        {icons ? <SwitchFace active={active} icons={icons} /> : children}
      </PressScale>
      <Text
        numberOfLines={1}
        maxFontSizeMultiplier={lineGrowth}
        adjustsFontSizeToFit
        minimumFontScale={0.7}
        style={styles.label}
      >
        {label}
      </Text>
    </View>
  )
}

interface SwitchFaceProps {
  active: boolean
  icons: [ReactNode, ReactNode]
}

/** A light disc swells behind the icon while it turns over into its other form. */
function SwitchFace({ active, icons }: SwitchFaceProps) {
  const progress = useSharedValue(Number(active))
  useEffect(() => {
    progress.set(withTiming(Number(active), SWITCH))
  }, [active, progress])
  const disc = useAnimatedStyle(() => ({
    opacity: Math.min(1, 1.4 * progress.get()),
    transform: [{ scale: 0.55 + 0.45 * progress.get() }],
  }))
  const leaving = useAnimatedStyle(() => ({
    opacity: 1 - progress.get(),
    transform: [{ scale: 1 - 0.3 * progress.get() }, { rotate: `${-25 * progress.get()}deg` }],
  }))
  const coming = useAnimatedStyle(() => ({
    opacity: progress.get(),
    transform: [{ scale: 0.7 + 0.3 * progress.get() }, { rotate: `${25 * (1 - progress.get())}deg` }],
  }))
  return (
    <>
      <Animated.View style={[styles.layer, styles.disc, disc]} />
      <Animated.View style={[styles.layer, leaving]}>{icons[0]}</Animated.View>
      <Animated.View style={[styles.layer, coming]}>{icons[1]}</Animated.View>
    </>
  )
}

const styles = StyleSheet.create({
  button: { alignItems: 'center', gap: 8 },
  busy: { opacity: 0.5 },
  circle: { alignItems: 'center', justifyContent: 'center' },
  layer: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  disc: { borderRadius: 35, backgroundColor: colors.textPrimary },
  label: {
    ...textStyles.hint,
    fontFamily: fonts.medium,
    maxWidth: '100%',
    color: colors.textPrimary,
    textAlign: 'center',
  },
})
