import { StyleSheet, View } from 'react-native'
import { accentA, colors } from '@/ui/theme'
import { EqBars } from './EqBars'

interface VoiceSquareProps {
  size?: number
  color?: string
  /** The voice is heard. */
  active: boolean
}

export function VoiceSquare({ size = 18, color = colors.accent, active }: VoiceSquareProps) {
  const look = { width: size, height: size, borderRadius: 0.24 * size, borderColor: color }
  return (
    <View style={[styles.square, look]}>
      <EqBars active={active} color={color} size={0.72 * size} />
    </View>
  )
}

const styles = StyleSheet.create({
  square: {
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1.5,
    backgroundColor: accentA(0.08),
  },
})
