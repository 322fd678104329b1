import { type RefObject, useEffect, useRef } from 'react'
import type { View } from 'react-native'
import { elementOf } from '@/platform/views/elementOf.web'
import { catchFocus } from './lostFocus.web'
import { beginAt, focusPlace, type FocusPlace, isByKeys, noteScreenFocus } from './refocus.web'

/** For how many frames the router may still hide a screen that is back in front. */
const HIDDEN_FRAMES = 20

/** A screen that was opened begins at its title: a screen reader says where its user is now. */
function beginAtTitle(screen: HTMLElement): void {
  if (document.activeElement === document.body && !isByKeys()) return
  const titles = [...screen.querySelectorAll<HTMLElement>('h1')]
  // The pages of other tabs have theirs, too.
  const start = titles.find((title) => title.checkVisibility()) ?? (isByKeys() ? screen : null)
  if (start) beginAt(start)
}

/** Back in front, a screen has the keyboard's focus where the user left it. */
export function useFocusKept(view: RefObject<View | null>, inFront: boolean): void {
  const last = useRef<FocusPlace | null>(null)
  useEffect(() => {
    const screen = elementOf(view.current)
    if (!screen) return
    return catchFocus(screen, (place) => {
      last.current = place
      noteScreenFocus(place)
    })
  }, [view])

  useEffect(() => {
    const screen = elementOf(view.current)
    if (!screen || !inFront) return
    let frame = 0
    const give = (framesLeft: number): void => {
      if (screen.contains(document.activeElement)) return
      if (!screen.checkVisibility()) {
        if (framesLeft > 0) frame = requestAnimationFrame(() => give(framesLeft - 1))
      } else if (last.current) focusPlace(last.current)
      else beginAtTitle(screen)
    }
    give(HIDDEN_FRAMES)
    return () => cancelAnimationFrame(frame)
  }, [view, inFront])
}
