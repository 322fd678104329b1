import { catchFocus } from '@/platform/keyboard/lostFocus.web'
import { refocus } from '@/platform/keyboard/refocus.web'
import { coverBackKey } from '@/platform/screen/backKey'
import type { Unlisten } from '@/platform/types'

interface OpenLayer {
  element: HTMLElement
  order: number
  onBack: () => void
  active: boolean
}

let host: HTMLElement | null = null
let layers: OpenLayer[] = []
const listeners = new Set<() => void>()

export const getHost = (): HTMLElement | null => host

export function setHost(element: HTMLElement | null): void {
  host = element
  for (const listener of [...listeners]) listener()
}

export function listenToHost(listener: () => void): Unlisten {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

/** Of all that an active layer covers, nothing can be reached by finger, keyboard or screen reader. */
function coverOthers(): void {
  const top = layers.findLastIndex((layer) => layer.active)
  layers.forEach(({ element }, index) => {
    element.inert = index < top
  })
  for (let below = host?.previousElementSibling; below; below = below.previousElementSibling) {
    if (below instanceof HTMLElement) below.inert = top >= 0
  }
}

function backOnTop(): boolean {
  layers.at(-1)?.onBack()
  return true
}

export interface LayerHandle {
  setActive: (active: boolean) => void
  remove: () => void
}

/** Puts a layer's element into the host, above those that were opened before it. */
export function openLayer(element: HTMLElement, order: number, onBack: () => void): LayerHandle {
  let focusedBefore = document.activeElement
  const own: OpenLayer = { element, order, onBack, active: false }
  const above = layers.find((layer) => layer.order > order)
  layers = [...layers, own].sort((a, b) => a.order - b.order)
  host?.insertBefore(element, above?.element ?? null)
  const uncover = coverBackKey(backOnTop)
  const letGo = catchFocus(element)

  function setActive(active: boolean): void {
    if (active === own.active) return
    own.active = active
    const hadFocus = element.contains(document.activeElement)
    if (active && !hadFocus) focusedBefore = document.activeElement
    coverOthers()
    element.ariaLabel = element.querySelector<HTMLElement>('h1')?.innerText ?? null
    if (active && !hadFocus) element.focus({ preventScroll: true })
    // A control that went dead with its layer has dropped the focus already.
    if (!active && (hadFocus || document.activeElement === document.body)) refocus(focusedBefore)
  }

  return {
    setActive,
    remove() {
      setActive(false)
      uncover()
      letGo()
      layers = layers.filter((layer) => layer !== own)
      element.remove()
    },
  }
}
