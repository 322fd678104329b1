import { useWindowDimensions, type ViewStyle } from 'react-native'

/** As high as what a sheet has around its content. */
const AROUND = 32
/** The highest sheets fit into any window above this. */
const LOW_WINDOW = 700

/** In a window lower than the sheet its content scrolls. */
export function useLowSheet(): ViewStyle | undefined {
  const { height } = useWindowDimensions()
  if (height >= LOW_WINDOW) return undefined
  return { maxHeight: height - AROUND, overflowY: 'auto', touchAction: 'pan-y' } as object
}
