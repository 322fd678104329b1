import { useIsFocused } from 'expo-router'
import { Stack, type StackNavigationOptions } from 'expo-router/js-stack'
import { type ReactElement, useEffect, useState } from 'react'
import { Easing, StyleSheet, View, type ViewStyle } from 'react-native'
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

const LONGEST_MS = 320

const transitions: Record<ScreenTransition, StackNavigationOptions> = {
  ios_from_right: {
    animation: 'slide_from_right',
    transitionSpec: { open: timing(LONGEST_MS), close: timing(260) },
  },
  fade_from_bottom: {
    animation: 'fade_from_bottom',
    transitionSpec: { open: timing(280), close: timing(200) },
  },
  fade: { animation: 'fade', transitionSpec: { open: timing(200), close: timing(150) } },
}

export function transitionOptions(
  transition: ScreenTransition,
  reduceMotion: boolean,
): StackNavigationOptions {
  return reduceMotion ? { animation: 'none' } : { ...transitions[transition], gestureEnabled: false }
}

/** Once covered, a screen can no longer be found or reached with the Tab key; it keeps its layout. */
function CoveredScreen({ children }: { children: ReactElement }) {
  const focused = useIsFocused()
  const [covered, setCovered] = useState(false)
  if (focused && covered) setCovered(false)
  useEffect(() => {
    if (focused) return
    const timer = setTimeout(() => setCovered(true), LONGEST_MS + 80)
    return () => clearTimeout(timer)
  }, [focused])
  return <View style={[styles.fill, covered && styles.covered]}>{children}</View>
}

export const screenLayout = ({ children }: { children: ReactElement }) => (
  <CoveredScreen>{children}</CoveredScreen>
)

const styles = StyleSheet.create({
  fill: { flex: 1 },
  covered: { visibility: 'hidden' } as ViewStyle,
})
