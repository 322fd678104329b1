import { type RefObject, useEffect, useRef } from 'react'
import type { View } from 'react-native'
import { elementOf } from '@/platform/views/elementOf.web'
import { noteScreenFocus, refocus } from './refocus.web'

/** For how many frames the router may still hide a screen that is back in front. */
const HIDDEN_FRAMES = 20

/** A screen that was opened begins at its title: a screen reader says where its user is now. */
function beginAtTitle(screen: HTMLElement): void {
  const { activeElement } = document
  const title = screen.querySelector<HTMLElement>('h1')
  if (!title || activeElement === document.body || screen.contains(activeElement)) return
  title.tabIndex = -1
  title.style.outline = 'none'
  title.focus({ preventScroll: true })
}

/** Back in front, a screen has the keyboard's focus where the user left it. */
export function useFocusKept(view: RefObject<View | null>, inFront: boolean): void {
  const last = useRef<Element | null>(null)
  useEffect(() => {
    const screen = elementOf(view.current)
    if (!screen) return
    const note = ({ target }: FocusEvent) => {
      last.current = target as Element
      noteScreenFocus(last.current)
    }
    screen.addEventListener('focusin', note)
    return () => screen.removeEventListener('focusin', note)
  }, [view])

  useEffect(() => {
    const screen = elementOf(view.current)
    if (!screen || !inFront) return
    if (!last.current) beginAtTitle(screen)
    let frame = 0
    const giveBack = (framesLeft: number): void => {
      if (!last.current || screen.contains(document.activeElement)) return
      if (screen.checkVisibility()) refocus(last.current)
      else if (framesLeft > 0) frame = requestAnimationFrame(() => giveBack(framesLeft - 1))
    }
    giveBack(HIDDEN_FRAMES)
    return () => cancelAnimationFrame(frame)
  }, [view, inFront])
}
