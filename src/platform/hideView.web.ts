import type { View } from 'react-native'

export function hideView(view: View | null, hidden: boolean): void {
  const element = view as unknown as HTMLElement | null
  if (element) element.style.visibility = hidden ? 'hidden' : ''
}
