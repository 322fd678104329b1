import type { RefObject } from 'react'
import type { View } from 'react-native'

/** Keeps the Tab key out of a view; on a phone hiding it from screen readers does that. */
export function useInert(_view: RefObject<View | null>, _inert: boolean): void {}
