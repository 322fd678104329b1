import type { RefObject } from 'react'
import type { View } from 'react-native'

/** Keeps the keys of a computer's keyboard in a layer that covers the screens, for as long as it does. */
export function useCoverBelow(_layer: RefObject<View | null>, _covers: boolean): void {}
