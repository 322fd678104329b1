import { beforeEach, describe, expect, it } from 'vitest'
import { MascotController, type MascotState } from './mascotController'
import { caretPoint, CENTER, glanceLook, lookAtCaret, lookVector, originOf, pawShift } from './mascotRules'

const mascot = { x: 137, y: 120, width: 118, height: 118 }
const field = { x: 40, y: 420, width: 330, height: 54 }

describe('the look', () => {
  it.each([
    [field, true, 10, { ex: -8.18, ey: 27.27, hx: -1.136, hr: -1.363 }],
    [{ ...field, y: 300 }, false, 3, { ex: -19.91, ey: 15.75, hx: -2.765, hr: -3.318 }],
    [{ x: 137, y: 152, width: 118, height: 54 }, true, 1.375, CENTER],
  ])('turns from the mascot to the caret in %j', (rect, iconLeft, n, look) => {
    const seen = lookAtCaret(mascot, rect, n, iconLeft)
    for (const part of ['ex', 'ey', 'hx', 'hr'] as const) expect(seen[part]).toBeCloseTo(look[part], 2)
  })

  it('keeps the estimated caret inside the text area', () => {
    expect(caretPoint(field, -4, true).x).toBe(88)
    expect(caretPoint(field, 0, false).x).toBe(54)
    expect(caretPoint(field, 500, true).x).toBe(88 + 330 - 62)
  })

  it('survives a distance that is no number', () => {
    expect(lookVector(NaN, 3)).toEqual(CENTER)
  })

  it('glances as far aside as it can', () => {
    const { ex, hx } = glanceLook(-1, 0.8, 118)
    expect([ex, hx]).toEqual([expect.closeTo(-36, 0), expect.closeTo(-5, 1)])
  })
})

it('turns and slides the drawing about the given points', () => {
  expect(originOf({ x: 468.1, y: 620.96 })).toBe('31.54% 49.52%')
  const down = pawShift(9, 1)
  expect([down.x, down.y]).toEqual([expect.closeTo(-0.1564, 4), expect.closeTo(0.9877, 4)])
})

describe('the controller', () => {
  let controller: MascotController
  let heard: MascotState[]

  beforeEach(() => {
    controller = new MascotController()
    heard = []
    controller.subscribe((state) => heard.push(state))
  })

  it('lowers the eyes until both boxes are known, then follows the caret', () => {
    controller.focus('name', true)
    expect(heard.at(-1)?.look).toEqual({ ex: 0, ey: 28, hx: 0, hr: 0 })
    controller.setRect('name', field)
    controller.setMascotRect(mascot)
    controller.setCaret('name', 10)
    expect(heard.at(-1)?.look?.ex).toBeCloseTo(-8.18, 2)
  })

  it('covers for a secret, peeks when it is shown and stays still while it is typed', () => {
    controller.setSecret('password', 'hidden')
    controller.focus('password', true, field)
    controller.setCaret('password', 3)
    controller.setSecret('password', 'shown')
    controller.setSecret('password', null)
    expect(heard.map(({ mode }) => mode)).toEqual(['cover', 'peek', 'look'])
  })

  it('keeps watching the new field when the old one blurs late or goes away', () => {
    controller.focus('name', true)
    controller.focus('password', true)
    controller.blur('name')
    controller.remove('name')
    expect(heard).toHaveLength(2)
    controller.remove('password')
    expect(heard.at(-1)).toEqual({ mode: 'look', look: null, focusId: null })
  })

  it('tells nothing of fields without the focus or of a box that did not move', () => {
    controller.setMascotRect(mascot)
    controller.setMascotRect({ ...mascot })
    controller.setSecret('password', 'hidden')
    controller.setCaret('password', 9)
    expect(heard).toEqual([])
  })

  it('does not tell an old state after a newer one', () => {
    const late: string[] = []
    controller.subscribe(({ mode }) => {
      if (mode === 'look') controller.setSecret('password', 'hidden')
    })
    controller.subscribe(({ mode }) => late.push(mode))
    controller.focus('password', true)
    expect(late).toEqual(['cover'])
  })
})
