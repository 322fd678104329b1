import { lockAsync, OrientationLock, unlockAsync } from 'expo-screen-orientation'

/** Lets the phone turn the app sideways, or holds it upright. */
export function setRotation(isFree: boolean): void {
  const change = isFree ? unlockAsync() : lockAsync(OrientationLock.PORTRAIT_UP)
  change.catch(() => {})
}
