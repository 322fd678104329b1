import { monotonicNow } from '@/platform/device/monotonic'
import { makeOpenGate } from './openGateRules'
import { PAIR_MS } from './quickTapRules'

const mayPress = makeOpenGate(PAIR_MS)

/** For buttons whose row goes when they are pressed: the next row then lies under the second of two quick taps. */
export const oncePressed = (press: () => void) => (): void => {
  if (mayPress(monotonicNow())) press()
}
