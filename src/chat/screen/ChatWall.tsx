import { StyleSheet, View } from 'react-native'
import Svg, { Defs, LinearGradient, Path, Pattern, Rect, Stop } from 'react-native-svg'
import { colors } from '@/ui/theme'
import { WALL_PLAIN_FROM, WALL_TILE } from './wallMeasures'

/** The ground behind the messages: a glow from above under a faint grid. */
export function ChatWall() {
  return (
    <View style={styles.wall}>
      <Svg width="100%" height="100%">
        <Defs>
          <LinearGradient id="glow" x1="0" y1="0" x2="0" y2="1">
            <Stop offset="0" stopColor={colors.wallGlow} />
            <Stop offset={WALL_PLAIN_FROM} stopColor={colors.bgPrimary} />
          </LinearGradient>
          <Pattern id="grid" width={WALL_TILE} height={WALL_TILE} patternUnits="userSpaceOnUse">
            <Path d={`M0 0.5H${WALL_TILE}M0.5 0V${WALL_TILE}`} stroke={colors.wallLine} strokeWidth={1} />
          </Pattern>
        </Defs>
        <Rect width="100%" height="100%" fill="url(#glow)" />
        <Rect width="100%" height="100%" fill="url(#grid)" />
      </Svg>
    </View>
  )
}

const styles = StyleSheet.create({
  wall: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
})
