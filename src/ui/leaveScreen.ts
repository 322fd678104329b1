import { router } from 'expo-router'

/** Back to the screen before, or home when there is none. */
export const leaveScreen = (): void => (router.canGoBack() ? router.back() : router.replace('/'))
