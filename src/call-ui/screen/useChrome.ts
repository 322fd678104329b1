import { useCallback, useEffect, useState } from 'react'
import { useSharedValue, withTiming } from 'react-native-reanimated'
import { easing } from '@/ui/motion/motion'
import { CHROME_HIDE_MS } from '../stage/layoutRules'

const FADE = { duration: 200, easing: easing.outQuint }

/** The header and the buttons: over video they leave by themselves, and a touch keeps them. */
export function useChrome() {
  const [isShown, setShown] = useState(true)
  const [touches, setTouches] = useState(0)
  const progress = useSharedValue(1)
  useEffect(() => {
    progress.set(withTiming(Number(isShown), FADE))
  }, [isShown, progress])

  const touch = useCallback(() => setTouches((count) => count + 1), [])
  const toggle = useCallback(() => {
    setShown((shown) => !shown)
    touch()
  }, [touch])
  return { isShown, progress, touches, touch, toggle, show: setShown }
}

export type Chrome = ReturnType<typeof useChrome>

/** Hides the chrome after a while as long as that is allowed, and brings it back once it is not. */
export function useChromeTimer({ isShown, touches, show }: Chrome, mayHide: boolean): void {
  if (!mayHide && !isShown) show(true)
  useEffect(() => {
    if (!mayHide || !isShown) return
    const timer = setTimeout(() => show(false), CHROME_HIDE_MS)
    return () => clearTimeout(timer)
  }, [mayHide, isShown, touches, show])
}

/** 1 while one picture fills the screen, 0 over the grid. */
export function useOverVideo(isDuo: boolean) {
  const over = useSharedValue(Number(isDuo))
  useEffect(() => {
    over.set(withTiming(Number(isDuo), { duration: 250, easing: easing.outQuint }))
  }, [isDuo, over])
  return over
}
