import { View } from 'react-native'
import { Icon } from '@/ui/Icon'
import { colors } from '@/ui/theme'

/** A handset laid down. */
export const HangUpIcon = ({ size, color = colors.textHeading }: { size: number; color?: string }) => (
  <View style={{ transform: [{ rotate: '135deg' }] }}>
    <Icon name="phone" size={size} color={color} filled />
  </View>
)
