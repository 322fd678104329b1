import { clamp } from '@/ui/motion/motionRules'

/** The value under a point of a track. */
export function sliderValueAt(
  offset: number,
  travel: number,
  min: number,
  max: number,
  step: number,
): number {
  if (!(travel > 0)) return min
  const raw = min + clamp(offset / travel, 0, 1) * (max - min)
  const snapped = Math.round((raw - min) / step) * step + min
  // Steps such as 0.1 add up to 0.30000000000000004.
  return clamp(Number(snapped.toFixed(6)), min, max)
}

export const sliderRatio = (value: number, min: number, max: number): number =>
  max > min ? clamp((value - min) / (max - min), 0, 1) : 0
