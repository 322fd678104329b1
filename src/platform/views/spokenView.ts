import type { ViewProps } from 'react-native'

interface HoldAction {
  label: string
  act: () => void
}

/** A screen reader takes the view as one thing, says these words, and offers what holding a finger on it does. */
export const spokenView = (words: string, hold: HoldAction | false): ViewProps => ({
  accessible: true,
  accessibilityLabel: words,
  ...(hold && {
    accessibilityActions: [{ name: 'longpress', label: hold.label }],
    onAccessibilityAction: hold.act,
  }),
})
