import type { ViewStyle } from 'react-native'

export const gradientFill = (gradient: string): ViewStyle => ({ backgroundImage: gradient }) as ViewStyle
