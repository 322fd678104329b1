import type { ViewStyle } from 'react-native'

/** A fill drawn by the view itself, from a gradient written as in CSS. */
export const gradientFill = (gradient: string): ViewStyle => ({ experimental_backgroundImage: gradient })
