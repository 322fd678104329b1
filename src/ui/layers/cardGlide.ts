import { useSharedValue } from 'react-native-reanimated'
import { rowLayout } from '@/ui/motion/layoutMotion'
import { useReduceMotion } from '@/ui/motion/motion'
import { useMeasured } from '@/ui/useMeasured'

export const glideClip = {}

/**
 * Tells a bottom card's height and lets the card glide to a new one. `glide` is how far the card still
 * stands from its place; here the layout transition does that work, for the view that the edge holds: within
 * it the card would leave the edge.
 */
export function useCardGlide(measured: (height: number) => void, glides: boolean) {
  const still = useReduceMotion() || !glides
  const glide = useSharedValue(0)
  const props = useMeasured(({ height }) => measured(height))
  return { glide, props, layout: still ? undefined : rowLayout }
}
