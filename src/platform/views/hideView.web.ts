import type { View } from 'react-native'

export function hideView(view: View | null, hidden: boolean): void {
  const element = view as unknown as HTMLElement | null
  // Pictures set their own visibility, which would stand out.
  if (element) element.style.opacity = hidden ? '0' : ''
}
