import { coverBackKey } from '@/platform/backKey'
import type { Unlisten } from '@/platform/types'

interface OpenLayer {
  element: HTMLElement
  order: number
  onBack: () => void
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

/** Only the top-most layer, and the toasts above the host, can be reached by keyboard or screen reader. */
function coverOthers(): void {
  layers.forEach(({ element }, index) => {
    element.inert = index < layers.length - 1
  })
  for (let below = host?.previousElementSibling; below; below = below.previousElementSibling) {
    if (below instanceof HTMLElement) below.inert = layers.length > 0
  }
}

function backOnTop(): boolean {
  layers.at(-1)?.onBack()
  return true
}

const isTextField = (element: Element) => element.matches('input, textarea, [contenteditable=true]')
const hasKeyboard = () => window.matchMedia('(pointer: fine)').matches

/** Gives the focus back, but never brings up a phone's keyboard by it. */
function refocus(element: Element | null): void {
  const focused = document.activeElement
  if (focused && focused !== document.body) return
  if (!(element instanceof HTMLElement) || !element.isConnected) return
  if (!isTextField(element) || hasKeyboard()) element.focus({ preventScroll: true })
}

/** Puts a layer's element into the host, above those that were opened before it. */
export function openLayer(element: HTMLElement, order: number, onBack: () => void): Unlisten {
  const focusedBefore = document.activeElement
  const own = { element, order, onBack }
  const above = layers.find((layer) => layer.order > order)
  layers = [...layers, own].sort((a, b) => a.order - b.order)
  host?.insertBefore(element, above?.element ?? null)
  const uncover = coverBackKey(backOnTop)
  coverOthers()
  if (!element.contains(document.activeElement)) element.focus({ preventScroll: true })

  return () => {
    uncover()
    layers = layers.filter((layer) => layer !== own)
    element.remove()
    coverOthers()
    refocus(focusedBefore)
  }
}
