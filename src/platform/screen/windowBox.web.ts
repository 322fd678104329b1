import type { WindowBox } from './windowBoxTypes'

/** Of any element: light ones know nothing of the usual way to measure. */
export async function windowBox(view: unknown): Promise<WindowBox> {
  const { x, y, width, height } = (view as HTMLElement).getBoundingClientRect()
  return { x, y, width, height }
}
