import type { RefObject } from 'react'
import type { View } from 'react-native'

/** A phone's screen reader walks through the rows by itself. */
export function useRowKeys(_list: RefObject<View | null>, _selecting: boolean): void {}
