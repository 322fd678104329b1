import { useEffect, useState } from 'react'
import { ActivityIndicator, type StyleProp, type ViewStyle } from 'react-native'
import { colors } from './theme'

const PATIENCE_MS = 500

/** Shows that something is still coming, unless it comes soon: a spinner that only flashes is no news. */
export function SlowSpinner({ style }: { style?: StyleProp<ViewStyle> }) {
  const [isSlow, setSlow] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setSlow(true), PATIENCE_MS)
    return () => clearTimeout(timer)
  }, [])
  return isSlow && <ActivityIndicator color={colors.accent} style={style} />
}
