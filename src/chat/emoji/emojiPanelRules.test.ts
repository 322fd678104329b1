import { expect, it } from 'vitest'
import { panelColumns, panelHeight, parseRecent, withRecent } from './emojiPanelRules'

it('remembers what was used last', () => {
  const full = Array.from({ length: 32 }, (_, i) => `e${i}`)
  expect(withRecent(full, 'e5').slice(0, 3)).toEqual(['e5', 'e0', 'e1'])
  expect(withRecent(full, 'new')).toHaveLength(32)
  expect(parseRecent(JSON.stringify([3, '', '😀', 'x'.repeat(17)]))).toEqual(['😀'])
  expect([null, '', '{}', '{'].map(parseRecent)).toEqual([[], [], [], []])
})

it('fits the panel to window and keyboard', () => {
  expect([360, 411, 200, 1000].map(panelColumns)).toEqual([7, 8, 6, 12])
  expect([undefined, 0, 180, 500, 301.6].map(panelHeight)).toEqual([290, 290, 220, 420, 302])
})
