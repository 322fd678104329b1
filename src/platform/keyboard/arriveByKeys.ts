import type { RefObject } from 'react'
import type { View } from 'react-native'

/** Only a browser has a focus that moves by keys. */
export function useArriveByKeys(_light: RefObject<View | null>, _delayMs: number): void {}
