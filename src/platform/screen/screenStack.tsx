import { Stack } from 'expo-router'
import type { ReactElement } from 'react'
import type { ScreenTransition } from './screenTransition'

export const ScreenStack = Stack

export function stackOptions(background: string) {
  return { headerShown: false, contentStyle: { backgroundColor: background } }
}

/** The system itself calms transitions for who asked for less motion. */
export function transitionOptions(transition: ScreenTransition, _reduceMotion: boolean) {
  return { animation: transition }
}

/** The phone itself takes covered screens off the display. */
export const screenLayout =
  (_background: string) =>
  ({ children }: { children: ReactElement }) =>
    children
