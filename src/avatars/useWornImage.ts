import { useWornItem } from '@/messaging/people/shopItems'
import { usePictureSource } from '@/ui/usePictureSource'

/** The image of what a user wears in a slot. */
export const useWornImage = (userId: number | null | undefined, kind: 'deco' | 'plate' | 'effect') =>
  usePictureSource(useWornItem(userId, kind)?.s)
