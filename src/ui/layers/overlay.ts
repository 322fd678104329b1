import type { ReactNode } from 'react'
import { create } from 'zustand'

/** What an overlay's layer is drawn with. */
export interface OverlayControl {
  id: number
  closing: boolean
  close: () => void
  remove: () => void
}

export interface OverlayOptions {
  /** Time from the start of closing until the entry is removed in any case. */
  exitMs?: number
  onClose?: () => void
  onRemoved?: () => void
  /** Takes the back key in place of closing. */
  onBack?: () => void
  /** When false, the back key does nothing. */
  dismissOnBack?: boolean
  keepOnRouteChange?: boolean
  /** It covers the screens: the keys of a computer's keyboard stay in it. */
  covers?: boolean
}

type OverlayRender = (control: OverlayControl) => ReactNode

export interface OverlayEntry {
  id: number
  render: OverlayRender
  closing: boolean
  /** Neither seen nor in the way, but kept as it is. */
  hidden: boolean
  opts: OverlayOptions
}

export interface OverlayHandle {
  id: number
  close: () => void
  remove: () => void
  /** Redraws the entry; does nothing once it is gone. */
  update: (render: OverlayRender) => void
  setHidden: (hidden: boolean) => void
  isOpen: () => boolean
}

/** A layer removes itself when its exit has ended; this only catches the one that never does. */
export const DEFAULT_EXIT_MS = 600

export const useOverlayStore = create<{ entries: OverlayEntry[] }>()(() => ({ entries: [] }))

const removalTimers = new Map<number, ReturnType<typeof setTimeout>>()
const controls = new Map<number, { close: () => void; remove: () => void }>()
let lastId = 0

const isShown = ({ closing, hidden }: OverlayEntry) => !closing && !hidden

const entryOf = (id: number) => useOverlayStore.getState().entries.find((entry) => entry.id === id)

function change(id: number, patch: Partial<OverlayEntry>): void {
  if (!entryOf(id)) return
  useOverlayStore.setState(({ entries }) => ({
    entries: entries.map((entry) => (entry.id === id ? { ...entry, ...patch } : entry)),
  }))
}

/** A failing callback must not leave its entry stuck. */
function tell(callback: (() => void) | undefined): void {
  try {
    callback?.()
  } catch {
    // The caller's own trouble.
  }
}

export function showOverlay(render: OverlayRender, opts: OverlayOptions = {}): OverlayHandle {
  const id = ++lastId
  useOverlayStore.setState(({ entries }) => ({
    entries: [...entries, { id, render, closing: false, hidden: false, opts }],
  }))
  return {
    id,
    ...overlayFns(id),
    update: (next) => change(id, { render: next }),
    setHidden: (hidden) => change(id, { hidden }),
    isOpen: () => entryOf(id)?.closing === false,
  }
}

export function closeOverlay(id: number): void {
  const entry = entryOf(id)
  if (!entry || entry.closing) return
  change(id, { closing: true })
  removalTimers.set(
    id,
    setTimeout(() => removeOverlay(id), entry.opts.exitMs ?? DEFAULT_EXIT_MS),
  )
  tell(entry.opts.onClose)
}

export function removeOverlay(id: number): void {
  clearTimeout(removalTimers.get(id))
  removalTimers.delete(id)
  controls.delete(id)
  const entry = entryOf(id)
  if (!entry) return
  useOverlayStore.setState(({ entries }) => ({ entries: entries.filter((other) => other.id !== id) }))
  tell(entry.opts.onRemoved)
}

/** The same two functions for an entry's whole life, so that its layer is not drawn again for them. */
export function overlayFns(id: number): { close: () => void; remove: () => void } {
  const known = controls.get(id)
  if (known) return known
  const made = { close: () => closeOverlay(id), remove: () => removeOverlay(id) }
  controls.set(id, made)
  return made
}

export function closeAllOverlays({ exceptKeepOnRouteChange = false } = {}): void {
  for (const { id, opts } of useOverlayStore.getState().entries) {
    if (!(exceptKeepOnRouteChange && opts.keepOnRouteChange)) closeOverlay(id)
  }
}

export const someOverlayOpen = ({ entries }: { entries: OverlayEntry[] }): boolean => entries.some(isShown)

export const useOverlayOpen = (): boolean => useOverlayStore(someOverlayOpen)

/** Offers the back key to the top-most open overlay; true when there was one. */
export function overlayBack(): boolean {
  const top = useOverlayStore.getState().entries.findLast(isShown)
  if (!top) return false
  if (top.opts.onBack) top.opts.onBack()
  else if (top.opts.dismissOnBack !== false) closeOverlay(top.id)
  return true
}
