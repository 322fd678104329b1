import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import {
  closeAllOverlays,
  closeOverlay,
  overlayBack,
  overlayFns,
  removeOverlay,
  showOverlay,
  someOverlayOpen,
  useOverlayStore,
} from './overlay'

const draw = () => null
const entries = () => useOverlayStore.getState().entries
const openIds = () => entries().flatMap((entry) => (entry.closing ? [] : [entry.id]))

beforeEach(() => vi.useFakeTimers())
afterEach(() => {
  for (const { id } of entries()) removeOverlay(id)
  vi.useRealTimers()
})

test('a layer that never removes itself goes when its time is up, and tells once', () => {
  const onClose = vi.fn()
  const onRemoved = vi.fn()
  const overlay = showOverlay(draw, { exitMs: 1200, onClose, onRemoved })
  overlay.close()
  overlay.close()
  expect(onClose).toHaveBeenCalledOnce()
  expect(overlay.isOpen()).toBe(false)
  vi.advanceTimersByTime(1199)
  expect(entries()).toHaveLength(1)
  vi.advanceTimersByTime(1)
  expect(entries()).toHaveLength(0)
  overlay.remove()
  expect(onRemoved).toHaveBeenCalledOnce()
})

test('a layer that removes itself early leaves no timer for a later one', () => {
  const overlay = showOverlay(draw)
  overlay.close()
  overlay.remove()
  expect(vi.getTimerCount()).toBe(0)
})

test('failing callbacks leave nothing stuck', () => {
  const fail = () => {
    throw new Error('owner')
  }
  const overlay = showOverlay(draw, { onClose: fail, onRemoved: fail })
  overlay.close()
  overlay.remove()
  expect(entries()).toHaveLength(0)
})

test('back closes one overlay at a time, from the top, and then passes on', () => {
  const lower = showOverlay(draw)
  const upper = showOverlay(draw)
  expect(overlayBack()).toBe(true)
  expect(openIds()).toEqual([lower.id])
  expect(upper.isOpen()).toBe(false)
  expect(overlayBack()).toBe(true)
  expect(overlayBack()).toBe(false)
})

test('back may be taken by the overlay, or do nothing', () => {
  const onBack = vi.fn()
  const taking = showOverlay(draw, { onBack })
  overlayBack()
  expect(onBack).toHaveBeenCalledOnce()
  const firm = showOverlay(draw, { dismissOnBack: false })
  expect(overlayBack()).toBe(true)
  expect(openIds()).toEqual([taking.id, firm.id])
})

test('a hidden overlay leaves the back key to others, and comes back as it was', () => {
  const overlay = showOverlay(draw)
  overlay.setHidden(true)
  expect(overlayBack()).toBe(false)
  overlay.setHidden(false)
  expect(overlayBack()).toBe(true)
  expect(overlay.isOpen()).toBe(false)
})

test('a change of route spares what asked to stay, and what opens meanwhile', () => {
  const kept = showOverlay(draw, { keepOnRouteChange: true })
  let late = 0
  showOverlay(draw, { onClose: () => (late = showOverlay(draw).id) })
  closeAllOverlays({ exceptKeepOnRouteChange: true })
  expect(openIds()).toEqual([kept.id, late])
  closeAllOverlays()
  expect(someOverlayOpen(useOverlayStore.getState())).toBe(false)
})

test('only the changed entry is a new one, and its functions stay the same', () => {
  const first = showOverlay(draw)
  const second = showOverlay(draw)
  const before = entries()[0]
  const fns = overlayFns(second.id)
  second.update(() => 'new')
  expect(entries()[0]).toBe(before)
  expect(overlayFns(second.id)).toBe(fns)
  closeOverlay(first.id)
  first.remove()
  first.update(draw)
  expect(openIds()).toEqual([second.id])
})
