import { avatarGradients, savedColors } from '@/ui/theme'

export type AvatarSize = 'xs' | 'sm' | 'md' | 'lg' | 'xl' | number

interface Measures {
  diameter: number
  text: number
  dot: number
}

const SIZES: Record<Exclude<AvatarSize, number>, Measures> = {
  xs: { diameter: 32, text: 11, dot: 10 },
  sm: { diameter: 36, text: 11, dot: 10 },
  md: { diameter: 44, text: 13, dot: 12 },
  lg: { diameter: 56, text: 16, dot: 14 },
  xl: { diameter: 80, text: 20, dot: 16 },
}

export function avatarMeasures(size: AvatarSize): Measures {
  if (typeof size !== 'number') return SIZES[size]
  return { diameter: size, text: Math.round(size * 0.3), dot: Math.max(10, Math.round(size * 0.27)) }
}

const diagonal = (from: string, to: string) => `linear-gradient(135deg, ${from}, ${to})`
const GRADIENTS = avatarGradients.map(([from, to]) => diagonal(from, to))

/** The same user shows the same colours on every screen. */
export function placeholderGradient(id: number | null | undefined): string {
  return GRADIENTS[Math.abs(id ?? 0) % GRADIENTS.length] ?? ''
}

export const savedGradient = diagonal(savedColors.from, savedColors.to)

const HEX = /^#([\da-f]{2})([\da-f]{2})([\da-f]{2})$/i

/** The colour at alpha 0, so that a fade keeps its hue to the end. */
export function transparentOf(color: string): string {
  const parts = HEX.exec(color)
  if (!parts) return 'transparent'
  return `rgba(${parts
    .slice(1)
    .map((part) => parseInt(part, 16))
    .join(',')},0)`
}
