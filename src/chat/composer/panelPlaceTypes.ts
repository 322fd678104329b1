import type { ReactNode } from 'react'
import type { PanelState } from './useEmojiPanel'

export interface PanelPlaceProps extends PanelState {
  /** The panel has gone. */
  onGone: () => void
  children: ReactNode
}
