import { ActivityIndicator, type StyleProp, type ViewStyle } from 'react-native'
import { colors } from './theme'
import { useWaited } from './useSettled'

const PATIENCE_MS = 500

/** Shows that something is still coming, unless it comes soon: a spinner that only flashes is no news. */
export function SlowSpinner({ style }: { style?: StyleProp<ViewStyle> }) {
  const isSlow = useWaited(PATIENCE_MS)
  return isSlow && <ActivityIndicator color={colors.accent} style={style} />
}
