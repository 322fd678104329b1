import { Text } from 'react-native'
import type { OneLineProps } from './oneLineTypes'

/** A text that is cut where the reader has come furthest, whatever directions it is written in. */
export const OneLine = (props: OneLineProps) => <Text {...props} numberOfLines={1} />
