import type { VideoFit } from '@/calls/video/fitRules'
import type { CallParticipant } from '@/core/protocol'
import type { CallSlot, Rect } from './stageTypes'
import type { PersonVideo } from './usePersonVideo'

export interface CallLayerProps {
  /** With the name to show. */
  person: CallParticipant
  isMe: boolean
  slot: CallSlot
  /** Of the grid. */
  columns: number
  /** How much of the screen the header and the buttons cover. */
  insetTop: number
  insetBottom: number
  /** How far the header and the buttons are shown, from 0 to 1. */
  chrome: { get(): number }
  chromeShown: boolean
  corners: Rect[]
  /** -1 without a small picture. */
  pipCorner: number
  stageOpensVideo: boolean
  focused: boolean
  /** The layer that this one takes over from. */
  from?: CallSlot
  onSnap: (corner: number) => void
  onSwap: () => void
  onDragStart: () => void
  onStagePress: () => void
  /** `rect`: in the window. */
  onOpenVideo: (userId: number, rect: Rect, cover: boolean) => void
  onMenu: (userId: number) => void
  /** null: back to the plain grid. Left out where there is nobody to choose from. */
  onFocus?: (userId: number | null) => void
}

/** Of the parts of a layer. */
export interface LayerPartProps extends CallLayerProps {
  video: PersonVideo
}

export interface LayerPictureProps extends LayerPartProps {
  fit: VideoFit
}
