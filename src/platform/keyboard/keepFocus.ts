import type { RefObject } from 'react'
import type { View } from 'react-native'

/** For a view whose buttons leave the keyboard open; on a phone they do so by themselves. */
export function useKeepFocus(_view: RefObject<View | null>): void {}
