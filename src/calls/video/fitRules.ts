export type VideoFit = 'cover' | 'contain'

/** How far picture and box may differ in shape before nothing of the picture may be cut off. */
export const FIT_KEEP = { tile: 0.75, stage: 0.85 } as const

/** A portrait picture in a box this much wider would lose heads. */
const WIDER = 1.05

interface FitOptions {
  screen?: boolean
  minKeep?: number
}

/** Whether a picture fills its box or shows whole in it. */
export function videoFit(
  frameW: number,
  frameH: number,
  boxW: number,
  boxH: number,
  { screen = false, minKeep = FIT_KEEP.tile }: FitOptions = {},
): VideoFit {
  'worklet'
  if (screen || !(frameW > 0 && frameH > 0 && boxW > 0 && boxH > 0)) return 'contain'
  const frame = frameW / frameH
  const box = boxW / boxH
  if (frame < 1 && box > frame * WIDER) return 'contain'
  return Math.min(frame, box) / Math.max(frame, box) >= minKeep ? 'cover' : 'contain'
}

/** A floating picture keeps the fit it had before. */
export function floatingFit(own: VideoFit, kept: VideoFit): VideoFit {
  'worklet'
  return own === 'contain' ? 'contain' : kept
}

/** The largest size of a shape within a box. */
export function containSize(aspect: number, boxW: number, boxH: number): { w: number; h: number } {
  'worklet'
  if (!(aspect > 0 && boxW > 0 && boxH > 0)) return { w: boxW, h: boxH }
  return aspect >= boxW / boxH ? { w: boxW, h: boxW / aspect } : { w: boxH * aspect, h: boxH }
}

/** The shares of a box that a picture fills when it shows whole. */
export function containFraction(aspect: number, boxAspect: number): { w: number; h: number } | null {
  if (!(aspect > 0 && boxAspect > 0)) return null
  return aspect >= boxAspect ? { w: 1, h: boxAspect / aspect } : { w: aspect / boxAspect, h: 1 }
}

const CAPTURE_ASPECT = 4 / 3

/** A camera's picture turns with the phone. */
export function uprightAspect(captureAspect: number, landscape: boolean): number {
  'worklet'
  const aspect = captureAspect > 0 ? captureAspect : CAPTURE_ASPECT
  const wide = Math.max(aspect, 1 / aspect)
  return landscape ? wide : 1 / wide
}
