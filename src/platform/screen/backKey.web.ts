import type { BackKey, Unlisten } from '@/platform/types'

type Handler = () => boolean

const handlers: Handler[] = []
const covers: Handler[] = []

function taken(): boolean {
  const cover = covers.at(-1)
  if (cover) return cover()
  return [...handlers].reverse().some((handler) => handlers.includes(handler) && handler())
}

function listenToEscape(): void {
  function onKey(event: KeyboardEvent): void {
    // Escape also ends the composing of a letter; that one belongs to the text field.
    if (event.key !== 'Escape' || event.isComposing || event.defaultPrevented) return
    if (taken()) event.preventDefault()
  }
  // On its way down: text fields keep their keys from going up again.
  window.addEventListener('keydown', onKey, true)
}

/** The app's lowest entry in the browser's history; its double above it is the one that the router knows. */
interface EntryState {
  isFloor?: true
}

/**
 * Below the first screen lies one more entry, so that a back there reaches the app before it is left. It can
 * only be laid once the page was touched, by hand or by keys: browsers step over what a page does by itself.
 */
function layFloor(navigation: Navigation): void {
  const below = navigation.entries()[(navigation.currentEntry?.index ?? 0) - 1]
  if (below?.sameDocument) return
  // After leaving the app and coming forward again the page stands on an old floor.
  const { isFloor: _, ...state } = Object(window.history.state) as EntryState
  window.history.replaceState({ ...state, isFloor: true } satisfies EntryState, '')
  window.history.pushState(state, '')
}

/**
 * A back that a handler takes must not move the page: the browser has moved already when it tells, so the
 * move is taken back and hidden from the router. Browsers that cannot tell the user's back from the
 * program's keep Escape alone.
 */
function listenToBrowserBack(): void {
  const navigation = window.navigation
  if (!navigation) return
  let stepsBack = 0
  let returning = false

  function returnBy(steps: number): void {
    returning = true
    window.history.go(steps)
  }

  function onFloor(steps: number): void {
    // Chosen from the browser's list: the first screen is meant, one above.
    if (steps > 1) window.history.forward()
    else if (window.history.length > navigation.entries().length || navigation.canGoBack)
      window.history.back()
    else returnBy(1)
  }

  navigation.addEventListener('navigate', (event) => {
    const from = navigation.currentEntry?.index ?? 0
    const byUser = event.navigationType === 'traverse' && event.userInitiated
    stepsBack = byUser ? Math.max(0, from - event.destination.index) : 0
  })
  function isHandled(state: EntryState | null): boolean {
    const steps = stepsBack
    stepsBack = 0
    if (returning) returning = false
    else if (steps === 0) return false
    else if (taken()) returnBy(steps)
    else if (state?.isFloor) onFloor(steps)
    else return false
    return true
  }

  window.addEventListener(
    'popstate',
    (event) => {
      if (isHandled(event.state as EntryState | null)) event.stopImmediatePropagation()
    },
    true,
  )
  window.addEventListener('pointerup', () => layFloor(navigation), true)
  // Escape does not count as a touch.
  window.addEventListener('keyup', ({ key }) => key !== 'Escape' && layFloor(navigation), true)
}

if (typeof window !== 'undefined' && typeof window.addEventListener === 'function') {
  listenToEscape()
  listenToBrowserBack()
}

function added(list: Handler[], handler: Handler): Unlisten {
  // A wrapper of its own, so that one function may listen twice.
  const own: Handler = () => handler()
  list.push(own)
  return () => {
    const at = list.indexOf(own)
    if (at >= 0) list.splice(at, 1)
  }
}

export const backKey: BackKey = {
  listen: (handler) => added(handlers, handler),
}

/** While a modal layer is open it alone hears the key, whoever listens later below it. */
export const coverBackKey = (handler: () => boolean): Unlisten => added(covers, handler)
