import type { ViewStyle } from 'react-native'

/** A phone's window is higher than any sheet. */
export const useLowSheet = (): ViewStyle | undefined => undefined
