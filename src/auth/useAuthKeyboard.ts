import { createContext, type RefObject, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react'
import type { ScrollView, View } from 'react-native'
import { watchKeyboard } from '@/platform/keyboard/keyboardMotion'
import { measureAnchor } from '@/ui/popover/anchor'
import { useLatest } from '@/ui/useLatest'
import { scrollToClear } from './authScreenRules'

type Field = View | null

interface AuthFocus {
  focusField(view: Field): void
  blurField(view: Field): void
}

/** Where fields report their focus, so that the screen keeps them in sight. */
export const AuthFocusContext = createContext<AuthFocus | null>(null)

/** Scrolls a sign-in screen so that its card clears the keyboard. Each new page begins at its top. */
export function useAuthKeyboard(safeTop: number, page: string) {
  const screen = useRef<View>(null)
  const card = useRef<View>(null)
  const scroller = useRef<ScrollView>(null)
  const offset = useRef(0)
  const field = useRef<Field>(null)
  const keyboard = useRef({ open: false, covered: 0 })
  const [keyboardShown, setKeyboardShown] = useState(false)
  const [layoutTick, setLayoutTick] = useState(0)

  useLayoutEffect(() => {
    offset.current = 0
    scroller.current?.scrollTo({ y: 0, animated: false })
  }, [page])

  const scrollIntoView = useLatest(async () => {
    const { open, covered } = keyboard.current
    if (!open) return
    const [screenBox, cardBox, fieldBox] = await Promise.all(
      [screen, card, field].map((view: RefObject<Field>) => measureAnchor(view.current)),
    )
    if (!screenBox || !cardBox) return
    const boxes = { screen: screenBox, card: cardBox, field: fieldBox }
    const distance = scrollToClear(boxes, safeTop, covered)
    if (Math.abs(distance) <= 1) return
    scroller.current?.scrollTo({ y: Math.max(0, offset.current + distance), animated: true })
  })

  useEffect(() => {
    let frame = 0
    const stop = watchKeyboard({
      onMove: setKeyboardShown,
      onRest(open, covered) {
        keyboard.current = { open, covered }
        setKeyboardShown(open)
        frame = requestAnimationFrame(() => {
          void scrollIntoView()
          setLayoutTick((tick) => tick + 1)
        })
      },
    })
    return () => {
      cancelAnimationFrame(frame)
      stop()
    }
  }, [scrollIntoView])

  const focus = useMemo<AuthFocus>(
    () => ({
      focusField(view) {
        field.current = view
        if (keyboard.current.open) requestAnimationFrame(() => void scrollIntoView())
      },
      blurField(view) {
        if (field.current === view) field.current = null
      },
    }),
    [scrollIntoView],
  )

  return { screen, card, scroller, offset, keyboardShown, layoutTick, focus }
}
