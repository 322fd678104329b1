import { useMemo } from 'react'
import { type SharedValue, useSharedValue } from 'react-native-reanimated'

/** Where the finger that holds a recording is. */
export interface RecordDrag {
  /** How much of the big circle is there, from 0 to 1. */
  holdOn: SharedValue<number>
  /** 1 at rest, 0 at the full distance for cancelling. */
  slide: SharedValue<number>
  dragX: SharedValue<number>
  dragY: SharedValue<number>
  /** How far the lock is pulled up, from 0 to 1. */
  lockP: SharedValue<number>
}

export function useRecordDrag(): RecordDrag {
  const holdOn = useSharedValue(0)
  const slide = useSharedValue(1)
  const dragX = useSharedValue(0)
  const dragY = useSharedValue(0)
  const lockP = useSharedValue(0)
  return useMemo(() => ({ holdOn, slide, dragX, dragY, lockP }), [holdOn, slide, dragX, dragY, lockP])
}
