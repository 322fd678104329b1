type BadgeChange = 'appear' | 'hide' | 'bump' | 'none'

export function badgeChange(
  wasVisible: boolean,
  oldValue: unknown,
  visible: boolean,
  value: unknown,
): BadgeChange {
  if (!wasVisible && visible) return 'appear'
  if (wasVisible && !visible) return 'hide'
  return visible && !Object.is(oldValue, value) ? 'bump' : 'none'
}

/** Place of a tab within its row. */
export interface Span {
  x: number
  width: number
}

/** 'fill' is as wide as the tab; 'center' is a short bar in its middle. */
export type SelectorMode = 'fill' | 'center'

export function selectorTarget(
  span: Span | null | undefined,
  mode: SelectorMode,
  barWidth: number,
): Span | null {
  if (!span || !(span.width > 0)) return null
  if (mode === 'center') return { x: span.x + (span.width - barWidth) / 2, width: barWidth }
  return span
}

export const sameSpan = (a: Span | null | undefined, b: Span | null | undefined): boolean =>
  Boolean(a && b && a.x === b.x && a.width === b.width)

export const selectorRest = ({ x, width }: Span) => ({ opacity: 1, width, transform: [{ translateX: x }] })

/** The tab whose next move jumps keeps that right only until another one is chosen. */
export const stillKey = (still: string | null, current: string): string | null =>
  still === current ? still : null

type WidthMove = 'set' | 'keep' | 'spring'

export function widthMove(
  mode: SelectorMode,
  animated: boolean,
  width: number,
  lastWidth: number | null,
): WidthMove {
  if (!animated || lastWidth === null) return 'set'
  if (Math.abs(width - lastWidth) < 0.5) return 'keep'
  return mode === 'center' ? 'set' : 'spring'
}

/** Values built from fractional steps miss their multiples by this much at most. */
const ROUNDING = 1e-9

/** Whether a slider reached or passed a notch on its way; leaving one does not count. */
export function crossedNotch(previous: number, next: number, step: number): boolean {
  if (!(step > 0) || previous === next || !Number.isFinite(previous) || !Number.isFinite(next)) return false
  if (next > previous) return Math.floor(next / step + ROUNDING) > Math.floor(previous / step + ROUNDING)
  return Math.ceil(previous / step - ROUNDING) > Math.ceil(next / step - ROUNDING)
}

/** How far below the top of the screen a top panel starts. */
export function panelTop(insetTop: unknown, gap = 8, min = 0): number {
  const inset = Number(insetTop) || 0
  return Math.max(min, Math.round(inset + gap))
}
