import { Stack, type StackNavigationOptions, TransitionPresets } from 'expo-router/js-stack'
import { Easing } from 'react-native'
import type { ScreenTransition } from './screenTransition'

// The router's default stack changes screens in a browser without any transition.
export const ScreenStack = Stack

export function stackOptions(background: string): StackNavigationOptions {
  // Else a screen grows with its content and the page scrolls in place of the screen's own lists.
  const bounded = { flex: 1, minHeight: 0 }
  return { headerShown: false, cardStyle: { ...bounded, backgroundColor: background } }
}

const timing = (duration: number) => ({
  animation: 'timing' as const,
  config: { duration, easing: Easing.bezier(0.23, 1, 0.32, 1) },
})

const transitions: Record<ScreenTransition, StackNavigationOptions> = {
  ios_from_right: {
    ...TransitionPresets.SlideFromRightIOS,
    transitionSpec: { open: timing(320), close: timing(260) },
  },
  fade_from_bottom: {
    ...TransitionPresets.FadeFromBottomAndroid,
    transitionSpec: { open: timing(280), close: timing(200) },
  },
  fade: {
    ...TransitionPresets.ModalFadeTransition,
    transitionSpec: { open: timing(200), close: timing(150) },
  },
}

export function transitionOptions(
  transition: ScreenTransition,
  reduceMotion: boolean,
): StackNavigationOptions {
  return reduceMotion ? { animation: 'none' } : { ...transitions[transition], gestureEnabled: false }
}
