import { expect, it } from 'vitest'
import { channelNameDir, splitChannelName } from './channelNameRules'

const FAMILY = '\u{1f468}\u200d\u{1f469}\u200d\u{1f467}'
const FLAG = '\u{1f1ee}\u{1f1f7}'

it.each([
  ['', [{ text: '' }]],
  [null, [{ text: '' }]],
  [`${FLAG} گپ`, [{ emoji: FLAG }, { text: ' گپ' }]],
  [`a${FAMILY}b`, [{ text: 'a' }, { emoji: FAMILY }, { text: 'b' }]],
  ['\u{1f44d}\u{1f3fd}\u{1f44d}', [{ emoji: '\u{1f44d}\u{1f3fd}' }, { emoji: '\u{1f44d}' }]],
  ['1\ufe0f\u20e3', [{ text: '1\ufe0f\u20e3' }]],
  ['©', [{ emoji: '©' }]],
  ['\u{1f1ee}', [{ text: '\u{1f1ee}' }]],
  ['\u{1f600}\u200da', [{ emoji: '\u{1f600}' }, { text: '\u200da' }]],
])('cuts %j', (name, segments) => expect(splitChannelName(name)).toEqual(segments))

it.each([
  [`${FLAG} گپ`, 'ltr'],
  ['گپ', 'rtl'],
  ['12', 'ltr'],
])('lays out %s', (name, direction) => expect(channelNameDir(name)).toBe(direction))
