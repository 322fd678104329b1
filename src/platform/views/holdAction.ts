import type { ViewProps } from 'react-native'

/** Lets a screen reader do what holding a finger on a view does. */
export const holdAction = (label: string, act: () => void): ViewProps => ({
  accessible: true,
  accessibilityActions: [{ name: 'longpress', label }],
  onAccessibilityAction: act,
})
