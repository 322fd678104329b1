import type { SlotKind } from './stageTypes'

export interface LayerTouch {
  kind: SlotKind
  /** A video that came shows. */
  received: boolean
  /** The own camera shows. */
  ownVideo: boolean
  isMe: boolean
  ringing: boolean
  focused: boolean
  /** There are others whom the grid could leave for one. */
  canFocus: boolean
  chromeShown: boolean
  /** For screen readers the stage opens its video in place of hiding the buttons. */
  stageOpensVideo: boolean
}

type TapAction = 'chrome' | 'video' | 'focus' | 'unfocus' | 'menu'

/** Somebody whom the user can do something about. */
export const hasMenu = ({ isMe, ringing }: Pick<LayerTouch, 'isMe' | 'ringing'>): boolean => !isMe && !ringing

export function takesTouches(touch: LayerTouch): boolean {
  if (touch.kind !== 'tile') return touch.kind === 'stage'
  return touch.received || (touch.ownVideo && touch.canFocus) || hasMenu(touch)
}

export function tapAction(touch: LayerTouch): TapAction | null {
  const { kind, received, ownVideo, focused, canFocus, chromeShown, stageOpensVideo } = touch
  if (kind === 'stage') return stageOpensVideo && received ? 'video' : 'chrome'
  if (kind !== 'tile') return null
  if (!chromeShown) return 'chrome'
  if (received) return focused || !canFocus ? 'video' : 'focus'
  if (ownVideo && canFocus) return focused ? 'unfocus' : 'focus'
  return hasMenu(touch) ? 'menu' : null
}
