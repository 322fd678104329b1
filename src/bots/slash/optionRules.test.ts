import { expect, it } from 'vitest'
import type { AppOption } from '@/core/protocol'
import { checkValues, type FormValue, latinDigits } from './optionRules'

const check = (option: Partial<AppOption>, value?: FormValue) => {
  const values = new Map(value === undefined ? [] : [['a', value] as const])
  const result = checkValues({ name: 'x', options: [{ name: 'a', type: 'string', ...option }] }, values)
  return result.ok ? result.options.a : result.error
}

it.each<[Partial<AppOption>, FormValue | undefined, unknown]>([
  [{ required: true }, '  ', 'missing'],
  [{ required: true }, '\u200c\u200b', 'missing'],
  [{}, undefined, undefined],
  [{}, ' می\u200cروم\u202e ', 'می\u200cروم'],
  [{}, 'a'.repeat(2001), 'length'],
  [{ maxLength: 2 }, '😀😀', '😀😀'],
  [{ minLength: 3 }, 'ab', 'length'],
  [{ type: 'integer' }, '9007199254740992', 'type'],
  [{ type: 'integer' }, '-12', -12],
  [{ type: 'integer' }, '۱۲', 'type'],
  [{ type: 'integer', minValue: 3 }, '2', 'range'],
  [{ type: 'number' }, '1e3', 1000],
  [{ type: 'number' }, '1e+3', 'type'],
  [{ type: 'number' }, '.5', 0.5],
  [{ type: 'number' }, '1e999', 'type'],
  [{ type: 'boolean' }, false, false],
  [{ type: 'boolean' }, 'true', 'type'],
  [{ type: 'user' }, '0', 'type'],
  [{ type: 'user' }, 7, 7],
  [{ type: 'integer', choices: [{ name: '5', value: '5' }] }, '5', 'choice'],
  [{ choices: [] }, 'a', 'choice'],
  [{ choices: [] }, '', undefined],
])('an option %j takes %j as %j', (option, value, expected) => {
  expect(check(option, value)).toEqual(expected)
})

it('reads the digits of Persian and Arabic keyboards', () => {
  expect(latinDigits('۱۲٫۵ ٣')).toBe('12.5 3')
})
