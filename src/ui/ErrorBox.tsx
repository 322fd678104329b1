import { useEffect } from 'react'
import { type StyleProp, StyleSheet, Text, type ViewStyle } from 'react-native'
import Animated from 'react-native-reanimated'
import { detectDirection, dirStyle } from '@/i18n/direction'
import { swapIn } from '@/ui/motion/chatAnim'
import { Moving } from '@/ui/motion/Moving'
import { useShake } from '@/ui/motion/useShake'
import { haptic } from './haptics'
import { colors, fonts, textStyles, washes } from './theme'

interface ErrorBoxProps {
  text: string
  /** Felt by the finger, too. */
  buzzes?: boolean
  style?: StyleProp<ViewStyle>
}

/** Says what went wrong. It shakes when it appears and whenever it says something else. */
export function ErrorBox({ text, buzzes = false, style }: ErrorBoxProps) {
  const { style: shaken, shake } = useShake()
  useEffect(() => {
    if (buzzes) haptic('error')
    shake()
  }, [text, buzzes, shake])

  return (
    <Moving entering={swapIn} accessibilityRole="alert">
      <Animated.View style={[styles.box, style, shaken]}>
        <Text style={[styles.text, dirStyle(detectDirection(text))]}>{text}</Text>
      </Animated.View>
    </Moving>
  )
}

const styles = StyleSheet.create({
  box: { paddingVertical: 8, paddingHorizontal: 12, borderRadius: 10, backgroundColor: washes.errorBox },
  text: { ...textStyles.hint, fontFamily: fonts.medium, color: colors.danger },
})
