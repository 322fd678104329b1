import { StyleSheet, View } from 'react-native'
import { Icon } from './Icon'
import { colors } from './theme'

/** Stands beside the name of an account that the service vouches for. */
export function VerifiedBadge({ size = 16 }: { size?: number }) {
  return (
    <View style={{ width: size, height: size }}>
      <Icon name="badge" size={size} color={colors.verified} filled />
      <View style={styles.check}>
        <Icon name="check" size={size * 0.56} color={colors.bgPrimary} strokeWidth={4} />
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  check: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
})
