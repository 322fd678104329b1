import {
  useCallback,
  useInsertionEffect,
  useLayoutEffect,
  useRef,
  useState,
  useSyncExternalStore,
} from 'react'
import { createPortal } from 'react-dom'
import { StyleSheet, View } from 'react-native'
import { elementOf } from '@/platform/views/elementOf.web'
import { useLatest } from '@/ui/useLatest'
import { getHost, type LayerHandle, listenToHost, openLayer, setHost } from './layerStack.web'
import { LayerTouches } from './LayerTouches'
import type { LayerProps } from './layerTypes'

/** Holds the layers in the order in which they opened: above the screens, below the toasts. */
export function LayerHost() {
  const ref = useCallback((view: View | null) => setHost(elementOf(view)), [])
  return <View ref={ref} style={StyleSheet.absoluteFill} pointerEvents="box-none" />
}

let lastOrder = 0

function makeElement(): HTMLElement {
  const element = document.createElement('div')
  element.setAttribute('role', 'dialog')
  element.setAttribute('aria-modal', 'true')
  element.tabIndex = -1
  // Clipped: a hidden overflow is scrolled when the focus reaches a card that still rises.
  element.style.cssText = 'position:absolute;inset:0;outline:none;overflow:clip'
  return element
}

/** A window above everything that the app draws; the one opened last lies on top. */
export function Layer({ active = true, onBack, children }: LayerProps) {
  const host = useSyncExternalStore(listenToHost, getHost, getHost)
  const [element] = useState(makeElement)
  const [order] = useState(() => ++lastOrder)
  const back = useLatest(onBack)
  const handle = useRef<LayerHandle | null>(null)

  // Before layout effects: a text field takes the focus at its mount only when it stands in the page.
  useInsertionEffect(() => {
    if (!host) return
    const opened = openLayer(element, order, back)
    handle.current = opened
    return () => opened.remove()
  }, [host, element, order, back])
  useLayoutEffect(() => handle.current?.setActive(active), [host, active])

  if (!host) return null
  // React hands clicks on to the owner's parents, though they lie in another layer.
  return createPortal(
    <div onClick={stop}>
      <LayerTouches leaving={!active}>{children}</LayerTouches>
    </div>,
    element,
  )
}

const stop = (event: { stopPropagation: () => void }) => event.stopPropagation()
