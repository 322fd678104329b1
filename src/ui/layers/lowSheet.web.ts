import { useState } from 'react'
import { useWindowDimensions } from 'react-native'
import { useMeasured } from '@/ui/useMeasured'

/** As high as what a sheet has around its content. */
const AROUND = 32

/** For the content of a sheet: in a window lower than that it scrolls, and leaves only the grip to drags. */
export function useLowSheet(): object {
  const most = useWindowDimensions().height - AROUND
  const [scrolls, setScrolls] = useState(false)
  const measured = useMeasured(({ height }) => setScrolls(height >= most))
  const scrolling = scrolls && { overflowY: 'auto', touchAction: 'pan-y' }
  return { ...measured, style: { maxHeight: most, ...scrolling } }
}
