import { useMemo, useState } from 'react'
import { useWindowDimensions } from 'react-native'
import { useMeasured } from '@/ui/useMeasured'
import type { BoxSize } from './stage/stageTypes'

/** The size of a view that fills the window; until it is measured, the window's own. */
export function useFullSize() {
  const window = useWindowDimensions()
  const [measured, setMeasured] = useState<BoxSize | null>(null)
  const view = useMeasured(({ width: w, height: h }) => {
    if (w > 0 && h > 0) setMeasured((old) => (old?.w === w && old.h === h ? old : { w, h }))
  })
  const { width: w, height: h } = window
  // The same one for as long as it says the same: on a phone more is drawn before it is measured.
  const size = useMemo(() => measured ?? { w, h }, [measured, w, h])
  return { view, size, isMeasured: measured !== null }
}
