import type { View } from 'react-native'
import type { WindowBox } from './windowBoxTypes'

/** Where a view stands in the window. */
export const windowBox = (view: Pick<View, 'measureInWindow'>): Promise<WindowBox> =>
  new Promise((resolve) => view.measureInWindow((x, y, width, height) => resolve({ x, y, width, height })))
