import type { GestureResponderEvent } from 'react-native'
import { monotonicNow } from '@/platform/device/monotonic'
import { makeTapFilter } from './quickTapRules'

// The second of two quick taps must not hit what the first one has brought. This file sees to it where a busy phone hands
// over both before it has drawn anything, `LayerTouches` where a screen or a layer has come or gone, `oncePressed` where
// a row has. `useOpenScreen` opens a screen once, and `useBusy` asks the service once.

const filter = makeTapFilter()

const forget = (): boolean => {
  filter.forget()
  return false
}

/** For the root of the app: takes the touches that were made before the app had drawn the last one. */
export const oneTapADrawing = {
  onStartShouldSetResponderCapture: ({ nativeEvent }: GestureResponderEvent) =>
    filter.isEarly(nativeEvent, monotonicNow()),
  /** Asked only when nothing has taken the touch. */
  onStartShouldSetResponder: forget,
  /** A touch that becomes a scroll or a gesture is cancelled instead. */
  onTouchEnd: () => filter.end((tell) => requestAnimationFrame(() => tell(monotonicNow()))),
}

/** For a view with keys that are tapped in quick succession: each of their touches counts. */
export const everyTap = { onStartShouldSetResponderCapture: forget }
