import type { BackKey, Unlisten } from './types'

type Handler = () => boolean

const handlers: Handler[] = []
const covers: Handler[] = []

function taken(): boolean {
  const cover = covers.at(-1)
  if (cover) return cover()
  return [...handlers].reverse().some((handler) => handlers.includes(handler) && handler())
}

function listenToEscape(): void {
  window.addEventListener('keydown', (event) => {
    // Escape also ends the composing of a letter; that one belongs to the text field.
    if (event.key !== 'Escape' || event.isComposing || event.defaultPrevented) return
    if (taken()) event.preventDefault()
  })
}

/**
 * A back that a handler takes must not move the page: the browser has moved already when it tells, so the
 * move is taken back and hidden from the router. Entries of our own in the history would mix with the
 * router's. Browsers that cannot tell the user's back from the program's keep Escape alone.
 */
function listenToBrowserBack(): void {
  const navigation = window.navigation
  if (!navigation) return
  let stepsBack = 0
  let returning = false
  navigation.addEventListener('navigate', (event) => {
    const from = navigation.currentEntry?.index ?? 0
    const byUser = event.navigationType === 'traverse' && event.userInitiated
    stepsBack = byUser ? Math.max(0, from - event.destination.index) : 0
  })
  window.addEventListener(
    'popstate',
    (event) => {
      if (returning) {
        returning = false
        event.stopImmediatePropagation()
        return
      }
      const steps = stepsBack
      stepsBack = 0
      if (steps === 0 || !taken()) return
      event.stopImmediatePropagation()
      returning = true
      window.history.go(steps)
    },
    true,
  )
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
