import { ActivityIndicator } from 'react-native'

/** Of the system's small one. */
const SYSTEM_SIZE = 20

interface SmallSpinnerProps {
  color: string
  size?: number
}

/** Takes the place of an icon. */
export const SmallSpinner = ({ color, size = 15 }: SmallSpinnerProps) => (
  <ActivityIndicator
    size="small"
    color={color}
    style={{ width: size, height: size, transform: [{ scale: size / SYSTEM_SIZE }] }}
  />
)
