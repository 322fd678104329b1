import { isTextField } from './textFocus.web'

const hasKeyboard = () => window.matchMedia('(pointer: fine)').matches

/** What had the focus last on any screen, below all menus and dialogs. */
let lastOnScreen: Element | null = null

export function noteScreenFocus(element: Element): void {
  lastOnScreen = element
}

/** What rests or waits takes no focus: then it goes to what is around it, such as the message. */
export function focusAt(place: HTMLElement): void {
  for (let element: HTMLElement | null = place; element; element = element.parentElement) {
    element.focus({ preventScroll: true })
    if (document.activeElement !== document.body) return
  }
}

/** Gives the focus back, but never brings up a phone's keyboard by it. */
export function refocus(focusedBefore: Element | null): void {
  // A dialog may have been opened by the row of a menu that is gone by now.
  const element = focusedBefore?.isConnected ? focusedBefore : lastOnScreen
  if (!(element instanceof HTMLElement) || !element.isConnected) return
  if (!isTextField(element) || hasKeyboard()) focusAt(element)
}
