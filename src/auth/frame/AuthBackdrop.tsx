import { memo } from 'react'
import { StyleSheet, View } from 'react-native'
import Svg, { Circle } from 'react-native-svg'
import { authColors, authGradients } from '@/auth/authColors'
import { starField } from '@/auth/authScreenRules'
import { gradientFill } from '@/platform/views/gradient'

const STARS = starField()

export const AuthBackdrop = memo(function AuthBackdrop() {
  return (
    <View aria-hidden style={[styles.sky, gradientFill(authGradients.sky)]}>
      <Svg width="100%" height="100%">
        {STARS.map(({ x, y, r, opacity }) => (
          <Circle key={x} cx={`${x}%`} cy={`${y}%`} r={r} fill={authColors.light} fillOpacity={opacity} />
        ))}
      </Svg>
    </View>
  )
})

const styles = StyleSheet.create({
  sky: { ...StyleSheet.absoluteFill, pointerEvents: 'none', backgroundColor: authColors.sky },
})
