import { useIsFocused } from 'expo-router'
import {
  Stack,
  type StackCardStyleInterpolator,
  type StackNavigationOptions,
  useCardAnimation,
} from 'expo-router/js-stack'
import { type ReactElement, type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { Easing, StyleSheet, View, type ViewStyle } from 'react-native'
import { useFocusKept } from '@/platform/keyboard/useFocusKept.web'
import { elementOf } from '@/platform/views/elementOf.web'
import type { ScreenTransition } from './screenTransition'

// The router's default stack changes screens in a browser without any transition.
export const ScreenStack = Stack

export function stackOptions(_background: string): StackNavigationOptions {
  // Else a screen grows with its content and the page scrolls in place of the screen's own lists.
  const bounded = { flex: 1, minHeight: 0 }
  return {
    headerShown: false,
    cardStyle: { ...bounded, backgroundColor: 'transparent' },
    // Else the way back begins over nothing, until the screen below has been laid out anew.
    detachPreviousScreen: false,
  }
}

const CURVE = [0.23, 1, 0.32, 1] as const

interface Motion {
  name: NonNullable<StackNavigationOptions['animation']>
  /** Where the screen comes from and leaves to. */
  away: Keyframe
  openMs: number
  closeMs: number
}

const motions: Record<ScreenTransition, Motion> = {
  ios_from_right: {
    name: 'slide_from_right',
    away: { transform: 'translateX(100%)' },
    openMs: 320,
    closeMs: 260,
  },
  fade_from_bottom: {
    name: 'fade_from_bottom',
    away: { transform: 'translateY(8%)', opacity: 0 },
    openMs: 280,
    closeMs: 200,
  },
  fade: { name: 'fade', away: { opacity: 0 }, openMs: 200, closeMs: 150 },
}
const LONGEST_MS = 320

/** The screen under one that slides gives way a little. */
const givesWay: StackCardStyleInterpolator = ({ next, layouts }) => {
  const outputRange = [0, layouts.screen.width * -0.3]
  const translateX = next?.progress.interpolate({ inputRange: [0, 1], outputRange }) ?? 0
  return { cardStyle: { transform: [{ translateX }] } }
}
const stands: StackCardStyleInterpolator = () => ({})

const timing = (duration: number) => ({
  animation: 'timing' as const,
  config: { duration, easing: Easing.bezier(...CURVE) },
})

export function transitionOptions(
  transition: ScreenTransition,
  reduceMotion: boolean,
): StackNavigationOptions {
  if (reduceMotion) return { animation: 'none' }
  const { name, openMs, closeMs } = motions[transition]
  return {
    animation: name,
    gestureEnabled: false,
    cardOverlayEnabled: false,
    cardStyleInterpolator: transition === 'ios_from_right' ? givesWay : stands,
    transitionSpec: { open: timing(openMs), close: timing(closeMs) },
  }
}

/** The screens, lowest first. */
const screens: HTMLElement[] = []

/** The screen below is drawn anew only some frames after this one has begun to leave: until then, as it was. */
function showBelow(screen: HTMLElement): void {
  const below = screens[screens.indexOf(screen) - 1]
  if (below) below.style.visibility = 'visible'
}

/**
 * The router moves its screens from the program, which is busy just then with drawing the new one. The
 * browser moves them by itself.
 */
function useScreenMotion(view: RefObject<View | null>, animation: StackNavigationOptions['animation']): void {
  const { current, closing } = useCardAnimation()
  useLayoutEffect(() => {
    const element = elementOf(view.current)
    const motion = Object.values(motions).find(({ name }) => name === animation)
    if (!element || !motion) return
    const { away, openMs, closeMs } = motion
    const easing = `cubic-bezier(${CURVE.join()})`
    // A node writes itself as its value, which is 0 only for a screen that is about to come in.
    const comesIn = JSON.stringify(current.progress) === '0'
    let running = comesIn ? element.animate([away, {}], { easing, duration: openMs }) : null

    const turn = (leaves: boolean): void => {
      if (leaves) showBelow(element)
      const { transform, opacity } = getComputedStyle(element)
      running?.cancel()
      running = leaves
        ? element.animate([{ transform, opacity }, away], { easing, duration: closeMs, fill: 'forwards' })
        : element.animate([{ transform, opacity }, {}], { easing, duration: openMs })
    }
    let wasLeaving = false
    const listener = closing.addListener(({ value }: { value: number }) => {
      const leaves = value === 1
      if (leaves !== wasLeaving) turn(leaves)
      wasLeaving = leaves
    })
    screens.push(element)
    return () => {
      closing.removeListener(listener)
      screens.splice(screens.indexOf(element), 1)
    }
    // A screen keeps its way of moving; a change would begin it anew.
    // eslint-disable-next-line react-hooks/exhaustive-deps
  }, [])
}

interface ScreenProps {
  background: string
  options: StackNavigationOptions
  children: ReactElement
}

/** Once covered, a screen can no longer be found or reached with the Tab key; it keeps its layout. */
function StackScreen({ background, options, children }: ScreenProps) {
  const view = useRef<View>(null)
  useScreenMotion(view, options.animation)
  const focused = useIsFocused()
  const [covered, setCovered] = useState(false)
  if (focused && covered) setCovered(false)
  useFocusKept(view, focused)
  useEffect(() => {
    if (focused) return
    const cover = () => {
      const element = elementOf(view.current)
      element?.style.removeProperty('visibility')
      setCovered(true)
    }
    const timer = setTimeout(cover, LONGEST_MS + 80)
    return () => clearTimeout(timer)
  }, [focused])
  return (
    <View ref={view} style={[styles.fill, { backgroundColor: background }, covered && styles.covered]}>
      {children}
    </View>
  )
}

export const screenLayout = (background: string) =>
  function ScreenLayout({ options, children }: Omit<ScreenProps, 'background'>) {
    return (
      <StackScreen background={background} options={options}>
        {children}
      </StackScreen>
    )
  }

const styles = StyleSheet.create({
  fill: { flex: 1 },
  covered: { visibility: 'hidden' } as ViewStyle,
})
