import { Component } from 'react'
import { curve, duration, reduceMotionNow } from '@/ui/motion/motion'
import { FRESH_BURST_MAX } from './listMemory'
import type { RowGlideProps } from './rowGlideTypes'

const GLIDE = { duration: duration.base, easing: 'cubic-bezier(0.199, 0.011, 0.279, 0.91)' } as const
/** In which a glide on top of another one is followed. */
const STEPS = 16
/** In px: the list rounds the heights of its rows. */
const ROUNDING = 2

type Places = Map<Element, DOMRect>

const placesOf = (rows: HTMLElement): Places =>
  new Map([...rows.children].map((row) => [row, row.getBoundingClientRect()]))

interface Glide {
  way: number
  since: number
}
const running = new WeakMap<Element, { motion: Animation; glides: Glide[] }>()

const leftOf = (glides: Glide[], time: number): number =>
  glides.reduce(
    (sum, { way, since }) => sum + way * (1 - curve.list(Math.min(1, (time - since) / duration.base))),
    0,
  )

/**
 * Goes on top of what earlier glides have left, and all as one motion: several on one element would need the
 * main thread for every frame.
 */
function come(element: Element, way: number): void {
  if (Math.abs(way) < ROUNDING) return
  const now = performance.now()
  const before = running.get(element)
  const unfinished = before?.glides.filter(({ since }) => now - since < duration.base) ?? []
  const glides = [...unfinished, { way, since: now }]
  const frames = Array.from({ length: STEPS + 1 }, (_, step) => ({
    transform: `translateY(${leftOf(glides, now + (duration.base * step) / STEPS)}px)`,
  }))
  before?.motion.cancel()
  const motion = unfinished.length
    ? element.animate(frames, duration.base)
    : element.animate({ transform: [`translateY(${way}px)`, 'translateY(0)'] }, GLIDE)
  running.set(element, { motion, glides })
}

const isSeen = ({ top, bottom }: DOMRect) => bottom > 0 && top < innerHeight

function glide(rows: HTMLElement, before: Places): void {
  const stayed: { row: Element; way: number; grown: number }[] = []
  let fresh = 0
  let resized = 0
  for (const [row, now] of placesOf(rows)) {
    const old = before.get(row)
    const grown = old ? now.height - old.height : 0
    if (old) stayed.push({ row, way: old.top - now.top, grown })
    else if (isSeen(now)) fresh += 1
    if (Math.abs(grown) >= ROUNDING && isSeen(now)) resized += 1
  }
  // Without a change in sight the list is only being scrolled.
  if (stayed.length === 0 || fresh + resized === 0 || fresh > FRESH_BURST_MAX) return

  // Most rows go the same way, and new ones with them: the browser moves these as one.
  const common = stayed.map(({ way }) => way).sort((a, b) => a - b)[stayed.length >> 1] ?? 0
  if (Math.abs(common) > innerHeight) return
  // Rows that stand too low for a moment would count as more to scroll to.
  if (rows.parentElement) rows.parentElement.style.overflow = 'clip'
  come(rows, common)
  for (const { row, way, grown } of stayed) {
    come(row, way - common)
    if (grown >= ROUNDING) row.animate({ clipPath: [`inset(0 0 ${grown}px)`, 'inset(0)'] }, GLIDE)
  }
}

/** Lets the rows glide where they would jump. Only a class is told before the page changes. */
export class RowGlide extends Component<RowGlideProps> {
  private get rows(): HTMLElement | null | undefined {
    return this.props.scroller.current?.rowElements()
  }

  override getSnapshotBeforeUpdate(before: RowGlideProps): Places | null {
    if (before.rows === this.props.rows || !this.props.settled || reduceMotionNow()) return null
    return this.rows ? placesOf(this.rows) : null
  }

  override componentDidUpdate(_props: RowGlideProps, _state: unknown, places: Places | null): void {
    // The list takes all of its steps before the next frame is painted, some of them in its callbacks.
    if (places) queueMicrotask(() => requestAnimationFrame(() => this.rows && glide(this.rows, places)))
  }

  override render() {
    return this.props.children
  }
}
