import { useEffect } from 'react'
import { useSharedValue, withTiming } from 'react-native-reanimated'
import type { Unlisten } from '@/platform/types'
import type { KeyboardMotion, KeyboardWatcher } from './keyboardMotionTypes'
import { softKeyboard } from './softKeyboard'
import { textFieldFocused } from './textFocus'

const MOVE_MS = 220
/** Some browsers make the window smaller instead of covering it; a window this low has no room for more. */
const LOW_WINDOW = 600

interface State {
  open: boolean
  covered: number
}

function stateNow(): State {
  const covered = softKeyboard.height()
  const isLow = softKeyboard.isUsed() && window.innerHeight < LOW_WINDOW
  return { open: covered > 0 || (isLow && textFieldFocused()), covered }
}

function listen(listener: (state: State) => void): Unlisten {
  let last = stateNow()
  let timer: ReturnType<typeof setTimeout> | undefined
  const check = () => {
    const now = stateNow()
    if (now.open === last.open && now.covered === last.covered) return
    last = now
    listener(now)
  }
  // The focus passes through nowhere on its way from one field to the next.
  const checkSoon = () => {
    clearTimeout(timer)
    timer = setTimeout(check)
  }
  const stopKeyboard = softKeyboard.listen(check)
  const events = ['focusin', 'focusout', 'resize'] as const
  for (const event of events) window.addEventListener(event, checkSoon)
  return () => {
    clearTimeout(timer)
    stopKeyboard()
    for (const event of events) window.removeEventListener(event, checkSoon)
  }
}

export function useKeyboardMotion(): KeyboardMotion {
  const progress = useSharedValue(0)
  const covered = useSharedValue(0)
  useEffect(() => {
    const follow = (state: State) => {
      progress.set(withTiming(state.open ? 1 : 0, { duration: MOVE_MS }))
      covered.set(withTiming(state.covered, { duration: MOVE_MS }))
    }
    follow(stateNow())
    return listen(follow)
  }, [progress, covered])
  return { progress, covered }
}

export function watchKeyboard({ onMove, onRest }: KeyboardWatcher): Unlisten {
  let timer: ReturnType<typeof setTimeout> | undefined
  const follow = ({ open, covered }: State) => {
    onMove(open)
    clearTimeout(timer)
    timer = setTimeout(() => onRest(open, covered), MOVE_MS)
  }
  const state = stateNow()
  if (state.open) follow(state)
  const stop = listen(follow)
  return () => {
    clearTimeout(timer)
    stop()
  }
}
