import { router, useRoute } from 'expo-router'

/** Back to the screen before; without one, `elsewhere` leads on. */
export const goBackOr = (elsewhere: () => void): void => (router.canGoBack() ? router.back() : elsewhere())

/** The same for a screen that the app may have been loaded anew on: nobody has seen the home screen below it. */
export function useGoBackOr(elsewhere: () => void): () => void {
  const { path } = useRoute()
  return () => (path === undefined ? goBackOr(elsewhere) : elsewhere())
}

/** Back to the screen before, or home when there is none. */
export const leaveScreen = (): void => goBackOr(() => router.replace('/'))
