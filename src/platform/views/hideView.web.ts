import type { View } from 'react-native'
import { elementOf } from './elementOf.web'

export function hideView(view: View | null, hidden: boolean): void {
  const element = elementOf(view)
  // Pictures set their own visibility, which would stand out.
  if (element) element.style.opacity = hidden ? '0' : ''
}
