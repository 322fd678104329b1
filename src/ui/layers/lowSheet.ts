import type { ViewProps } from 'react-native'

/** A phone's window is higher than any sheet. */
export const useLowSheet = (): ViewProps => ({})
