/*
 * Checks what a tap on a layer does in each situation, and that a layer takes touches in exactly
 * those listed cases where the tap has an effect.
 */
import { expect, test } from 'vitest'
import { type LayerTouch, takesTouches, tapAction } from './touchRules'

/**
 * The base case: somebody else's tile, without a picture, with the buttons shown. The cases below
 * change only the fields they are about.
 */
const tile: LayerTouch = {
  kind: 'tile',
  received: false,
  ownVideo: false,
  isMe: false,
  ringing: false,
  focused: false,
  canFocus: true,
  chromeShown: true,
  stageOpensVideo: false,
}
const video = { ...tile, received: true }
const me = { ...tile, isMe: true }

test.each<[string, LayerTouch, ReturnType<typeof tapAction>]>([
  ['somebody without a picture', tile, 'menu'],
  ['somebody who still rings', { ...tile, ringing: true }, null],
  ['a picture', video, 'focus'],
  ['the large picture', { ...video, focused: true }, 'video'],
  ['the only picture', { ...video, canFocus: false }, 'video'],
  ['me', me, null],
  ['my own picture', { ...me, ownVideo: true }, 'focus'],
  ['my own large picture', { ...me, ownVideo: true, focused: true }, 'unfocus'],
  ['a tile while the buttons are away', { ...video, chromeShown: false }, 'chrome'],
  ['the stage', { ...video, kind: 'stage' }, 'chrome'],
  ['the stage under a screen reader', { ...video, kind: 'stage', stageOpensVideo: true }, 'video'],
])('a tap on %s', (_what, touch, action) => {
  expect(tapAction(touch)).toBe(action)
  // Both functions work out the answer separately, so this catches one being changed without the
  // other.
  expect(takesTouches(touch)).toBe(action !== null)
})
