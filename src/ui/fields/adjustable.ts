import type { AccessibilityActionEvent, ViewProps } from 'react-native'

interface Adjustable {
  label?: string
  /** In whole steps of what a screen reader should say. */
  now: number
  min?: number
  max: number
  /** What a screen reader says in place of the number. */
  text?: string
  /** 1 for more, -1 for less, and infinitely many for either end. */
  onStep: (steps: number) => void
}

const STEPS: Record<string, number> = {
  increment: 1,
  ArrowRight: 1,
  ArrowUp: 1,
  decrement: -1,
  ArrowLeft: -1,
  ArrowDown: -1,
  Home: -Infinity,
  End: Infinity,
}

interface KeyPress {
  key: string
  preventDefault: () => void
}

/** Props for a bar with a value, which screen readers and the arrow keys move as well. */
export function adjustable({ label, now, min = 0, max, text, onStep }: Adjustable): ViewProps {
  const keys = {
    onKeyDown(event: KeyPress) {
      const step = STEPS[event.key]
      if (!step) return
      event.preventDefault()
      onStep(step)
    },
  }
  return {
    accessible: true,
    tabIndex: 0,
    accessibilityRole: 'adjustable',
    accessibilityLabel: label,
    'aria-valuemin': min,
    'aria-valuemax': Math.round(max),
    'aria-valuenow': Math.round(now),
    'aria-valuetext': text,
    accessibilityActions: [{ name: 'increment' }, { name: 'decrement' }],
    onAccessibilityAction({ nativeEvent }: AccessibilityActionEvent) {
      const step = STEPS[nativeEvent.actionName]
      if (step) onStep(step)
    },
    ...keys,
  }
}
