import type { RefObject } from 'react'
import type { View } from 'react-native'

/** Lets the keys of a computer's keyboard walk through an open menu. */
export function useMenuKeys(_menu: RefObject<View | null>, _open: boolean, _page: string): void {}
