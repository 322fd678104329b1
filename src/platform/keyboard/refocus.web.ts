import { isTextField } from './textFocus.web'

/** All that the Tab key can come to; messages are one stop, with keys of their own. */
const STOP = ':is(a[href], button, input, textarea, iframe, [tabindex="0"]):not([role=article] *)'

const hasKeyboard = () => window.matchMedia('(pointer: fine)').matches

/** The last key, as long as nothing else was pressed. */
let lastKey: string | null = null

if (typeof window !== 'undefined' && typeof window.addEventListener === 'function') {
  window.addEventListener('keydown', ({ key }) => (lastKey = key), true)
  window.addEventListener('pointerdown', () => (lastKey = null), true)
}

/** Whether the last thing the user pressed was a key. */
export const isByKeys = (): boolean => lastKey !== null
export const isByTab = (): boolean => lastKey === 'Tab'

/** Where something has the focus, to be found again when that is gone. */
export interface FocusPlace {
  element: HTMLElement
  /** All that it stands in, up to its screen or layer. */
  around: HTMLElement[]
  middle: Point
}

type Point = readonly [x: number, y: number]

/** Counted from the corner of its screen or layer, which may just slide in. */
function middleOf(element: HTMLElement, area: HTMLElement): Point {
  const { x, y, width, height } = element.getBoundingClientRect()
  const corner = area.getBoundingClientRect()
  return [x + width / 2 - corner.x, y + height / 2 - corner.y]
}

export function placeOf(element: HTMLElement, area: HTMLElement): FocusPlace {
  const around: HTMLElement[] = []
  let part: HTMLElement | null = element
  while (part && part !== area) {
    part = part.parentElement
    if (part) around.push(part)
  }
  return { element, around, middle: middleOf(element, area) }
}

/** What had the focus last on any screen, below all menus and dialogs. */
let lastOnScreen: FocusPlace | null = null

export function noteScreenFocus(place: FocusPlace): void {
  lastOnScreen = place
}

export const canHaveFocus = (element: HTMLElement): boolean =>
  element.checkVisibility({ visibilityProperty: true }) && !element.matches(':disabled, [inert], [inert] *')

/** What rests or waits takes no focus: then it goes to what is around it, such as the message. */
export function focusAt(place: HTMLElement): boolean {
  let element: HTMLElement | null | undefined = place
  // Browsers also let what scrolls have it.
  for (; element; element = element.parentElement?.closest<HTMLElement>('[tabindex="0"]')) {
    // After a text field browsers draw the ring for fingers, too.
    element.focus({ preventScroll: true, focusVisible: isByKeys() })
    if (document.activeElement === element) return element !== document.body
  }
  return false
}

/** For what no key leads to, such as a title: a screen reader says it, and the keys go on from there. */
export function beginAt(element: HTMLElement): void {
  element.tabIndex = -1
  element.style.outline = 'none'
  element.focus({ preventScroll: true })
}

/** Into the smallest part that is left of what was around, and there to what stands nearest. */
function focusNear({ around, middle: [x, y] }: FocusPlace): void {
  const area = around.at(-1)
  if (!area) return
  const distance = (stop: HTMLElement) => {
    const [left, top] = middleOf(stop, area)
    return Math.hypot(left - x, top - y)
  }
  const mayHaveIt = (stop: HTMLElement) => canHaveFocus(stop) && (hasKeyboard() || !isTextField(stop))
  for (const part of around) {
    const stops = [...part.querySelectorAll<HTMLElement>(STOP)].filter(mayHaveIt)
    const [nearest] = stops.sort((a, b) => distance(a) - distance(b))
    if (nearest) return nearest.focus()
  }
}

/** Gives the focus back to where it was, but never brings up a phone's keyboard by it. */
export function focusPlace(place: FocusPlace): void {
  const { element } = place
  if (isTextField(element) && !hasKeyboard()) return
  const isBack = element.isConnected && focusAt(element)
  // Others don't miss it, and a list would move for it.
  if (!isBack && isByKeys()) focusNear(place)
}

/** The same for what had it before a layer. */
export function refocus(focusedBefore: Element | null): void {
  if (focusedBefore === document.body && !isByKeys()) return
  const isThere = focusedBefore instanceof HTMLElement && focusedBefore.isConnected
  if (isThere && ((isTextField(focusedBefore) && !hasKeyboard()) || focusAt(focusedBefore))) return
  // A dialog may have been opened by the row of a menu that is gone by now.
  if (lastOnScreen) focusPlace(lastOnScreen)
}
