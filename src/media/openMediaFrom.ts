import type { View } from 'react-native'
import { measureAnchor } from '@/ui/popover/anchor'

interface FlightBox {
  x: number
  y: number
  width: number
  height: number
  radius: number
}

/** What the media viewer shows, and the picture that it grows out of and returns to. */
export interface MediaItem {
  uri: string
  type: 'image' | 'video'
  fileName?: string | null
  from?: FlightBox | null
  measure?: () => Promise<FlightBox | null>
}

const MEASURE_MS = 120

export async function openMediaFrom(
  view: View | null,
  item: Pick<MediaItem, 'uri' | 'type' | 'fileName'>,
  open: ((item: MediaItem) => void) | undefined,
  radius = 12,
): Promise<void> {
  if (!open) return
  const measure = async (): Promise<FlightBox | null> => {
    const late = new Promise<undefined>((resolve) => setTimeout(() => resolve(undefined), MEASURE_MS))
    const box = await Promise.race([measureAnchor(view), late])
    return box?.width && box.height ? { ...box, radius } : null
  }
  open({ ...item, from: await measure(), measure })
}
