import { type RefObject, useEffect, useRef } from 'react'
import type { View } from 'react-native'
import { canHaveFocus, isByKeys, isByTab } from '@/platform/keyboard/refocus.web'
import { elementOf } from '@/platform/views/elementOf.web'

const MESSAGE = '[role=article]'
/** Lies over each message while some are selected, and then has the focus in its place. */
const CHECK = `${MESSAGE} ~ [role=checkbox]`
const ROW = `${MESSAGE}:not(:has(~ [role=checkbox])), ${CHECK}`
const STOP = 'a[href], button, input, textarea, [tabindex="0"]'

const stopsIn = (place: ParentNode) => [...place.querySelectorAll<HTMLElement>(STOP)].filter(canHaveFocus)

const placeOf = (element: Element) => element.closest(`${MESSAGE}, ${CHECK}`)?.parentElement
const rowAt = (place: Element | null | undefined) =>
  place?.isConnected ? place.querySelector<HTMLElement>(ROW) : null

/** The list may hold them in any order. */
const rowsOf = (list: HTMLElement): HTMLElement[] => {
  const tops = [...list.querySelectorAll<HTMLElement>(ROW)].map(
    (row) => [row, row.getBoundingClientRect().top] as const,
  )
  return tops.sort(([, a], [, b]) => a - b).map(([row]) => row)
}

function newestSeen(list: HTMLElement): HTMLElement | undefined {
  const { bottom } = list.getBoundingClientRect()
  return rowsOf(list).findLast((row) => row.getBoundingClientRect().top < bottom)
}

function isSeen(row: HTMLElement, list: HTMLElement): boolean {
  const [{ top, bottom }, view] = [row.getBoundingClientRect(), list.getBoundingClientRect()]
  return bottom > view.top && top < view.bottom
}

/** Out of the list, and round the page's end: the stops of its other rows are no way for anybody. */
function nextOutside(list: HTMLElement, isBack: boolean): HTMLElement | undefined {
  const side = isBack ? Node.DOCUMENT_POSITION_PRECEDING : Node.DOCUMENT_POSITION_FOLLOWING
  const outside = stopsIn(document).filter((stop) => !list.contains(stop))
  const ahead = outside.filter((stop) => list.compareDocumentPosition(stop) & side)
  return isBack ? (ahead.at(-1) ?? outside.at(-1)) : (ahead[0] ?? outside[0])
}

function openMenu(row: HTMLElement): void {
  // The row is as wide as the list, its last part as the bubble.
  const { left, top, width, height } = (row.lastElementChild ?? row).getBoundingClientRect()
  const middle = { clientX: left + width / 2, clientY: top + height / 2 }
  row.dispatchEvent(new PointerEvent('contextmenu', { bubbles: true, cancelable: true, ...middle }))
}

/**
 * Messages without a mouse: together they are one stop of the Tab key, arrows lead from one to the next, Enter
 * opens the menu or selects, and Tab goes through what can be pressed in the one that has the focus.
 */
export function useRowKeys(view: RefObject<View | null>, selecting: boolean): void {
  const last = useRef<Element | null | undefined>(null)
  /** Of those in sight when the focus left the list. */
  const newestThen = useRef<HTMLElement | undefined>(undefined)

  useEffect(() => {
    const list = elementOf(view.current)
    if (!list) return
    list.tabIndex = 0

    const enter = ({ target, relatedTarget }: FocusEvent) => {
      const element = target as HTMLElement
      // Never to stay on the list itself; but what was opened in a bubble gives the focus back to its button.
      const comesIn =
        element === list ? isByKeys() : isByTab() && !list.contains(relatedTarget as Node | null)
      const known = rowAt(last.current)
      const newest = comesIn ? newestSeen(list) : undefined
      // After a message was sent or the list was scrolled, nobody looks for the old place.
      const next = known && newest === newestThen.current && isSeen(known, list) ? known : newest
      if (comesIn && element !== next) next?.focus()
      else last.current = placeOf(element)
    }

    const leave = ({ relatedTarget }: FocusEvent) => {
      if (!list.contains(relatedTarget as Node | null)) newestThen.current = newestSeen(list)
    }

    const press = (event: KeyboardEvent) => {
      const element = event.target as HTMLElement
      const row = rowAt(placeOf(element))
      if (!row) return
      const goTo = (next: HTMLElement | undefined) => {
        event.preventDefault()
        next?.focus()
      }
      if (event.key === 'Tab') {
        const stops = [row, ...stopsIn(row)]
        goTo(stops[stops.indexOf(element) + (event.shiftKey ? -1 : 1)] ?? nextOutside(list, event.shiftKey))
      } else if (element === row && /^(Arrow(Up|Down)|Enter)$/.test(event.key) && !isSeen(row, list)) {
        // The list was scrolled away from it.
        goTo(newestSeen(list))
      } else if (element === row) {
        const rows = rowsOf(list)
        if (event.key === 'ArrowUp') goTo(rows[rows.indexOf(row) - 1])
        if (event.key === 'ArrowDown') goTo(rows[rows.indexOf(row) + 1])
        if (event.key === 'Enter' && row.matches(MESSAGE)) {
          event.preventDefault()
          openMenu(row)
        }
      }
    }

    list.addEventListener('focusin', enter)
    list.addEventListener('focusout', leave)
    list.addEventListener('keydown', press)
    return () => {
      list.removeEventListener('focusin', enter)
      list.removeEventListener('focusout', leave)
      list.removeEventListener('keydown', press)
    }
  }, [view])

  useEffect(() => {
    const { activeElement } = document
    // The bar with what can be done goes, too.
    const isGoing = activeElement?.closest('[inert]')
    const hadFocus = isGoing || activeElement === document.body || placeOf(activeElement ?? document.body)
    if (hadFocus) rowAt(last.current)?.focus({ preventScroll: true })
  }, [selecting])
}
