import type { View } from 'react-native'

/** Hides a view in its place, without drawing anything anew. */
export function hideView(view: View | null, hidden: boolean): void {
  view?.setNativeProps({ style: { opacity: hidden ? 0 : 1 } })
}
