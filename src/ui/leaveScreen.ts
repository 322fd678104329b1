import { router } from 'expo-router'

/** Back to the screen before; without one, `elsewhere` leads on. */
export const goBackOr = (elsewhere: () => void): void => (router.canGoBack() ? router.back() : elsewhere())

/** Back to the screen before, or home when there is none. */
export const leaveScreen = (): void => goBackOr(() => router.replace('/'))
