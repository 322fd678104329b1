import InCallManager from 'react-native-incall-manager'

/** By then the manager has done all that its start or stop brings with it. */
const MANAGER_MS = 1000

const reasons = new Set<symbol>()
const settle = () => InCallManager.setKeepScreenOn(reasons.size > 0)

/** Keeps the display on until the answer is called. */
export function keepAwake(): () => void {
  const reason = Symbol()
  reasons.add(reason)
  settle()
  return () => {
    reasons.delete(reason)
    settle()
  }
}

/** The manager of a call's sound keeps the display on for the whole call, on some phones after it too. */
export const takeDisplayBack = (): void => void setTimeout(settle, MANAGER_MS)
