import { StyleSheet, View, type ViewStyle } from 'react-native'
import { colors } from '@/ui/theme'
import { WALL_PLAIN_FROM, WALL_TILE } from './wallMeasures'

const line = `${colors.wallLine} 1px, transparent 1px`
const glow = `${colors.wallGlow}, ${colors.bgPrimary} ${WALL_PLAIN_FROM * 100}%`
const tile = `${WALL_TILE}px ${WALL_TILE}px`

/** The browser paints it on one empty element. */
export function ChatWall() {
  return <View style={styles.wall} />
}

const styles = StyleSheet.create({
  wall: {
    ...StyleSheet.absoluteFill,
    pointerEvents: 'none',
    backgroundImage: `linear-gradient(${line}), linear-gradient(90deg, ${line}), linear-gradient(${glow})`,
    backgroundSize: `${tile}, ${tile}, auto`,
  } as ViewStyle,
})
