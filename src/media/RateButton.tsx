import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native'
import Animated from 'react-native-reanimated'
import { t } from '@/i18n/text'
import { PressScale } from '@/ui/motion/PressScale'
import { colors, fonts } from '@/ui/theme'
import { usePlayer } from './playerStore'
import { formatRate } from './trackRules'
import { usePop } from './useGlide'

interface RateButtonProps {
  textSize: number
  style: StyleProp<ViewStyle>
}

/** Shows how fast the player's track runs, and takes the next speed. */
export function RateButton({ textSize, style }: RateButtonProps) {
  const rate = usePlayer((state) => state.rate)
  const pop = usePop(rate)
  const color = rate === 1 ? colors.textSecondary : colors.accent
  return (
    <PressScale
      scaleTo={0.9}
      hitSlop={6}
      accessibilityRole="button"
      accessibilityLabel={t('player.speed')}
      onPress={usePlayer.getState().cycleRate}
      style={style}
    >
      <Animated.Text style={[styles.text, { color, fontSize: textSize }, pop]}>
        {formatRate(rate)}
      </Animated.Text>
    </PressScale>
  )
}

const styles = StyleSheet.create({ text: { fontFamily: fonts.semibold } })
