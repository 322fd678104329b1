import { readdirSync } from 'node:fs'
import { beforeEach, describe, expect, it } from 'vitest'
import { useLangStore } from './langState'
import { localDigits, t, tDynamic, tp, tRaw } from './text'
import { textTables } from './textTables'

const speak = (lang: 'fa' | 'en') => useLangStore.setState({ lang })

beforeEach(() => speak('fa'))

describe('looking texts up', () => {
  it('gives numbers the digits of the language, and leaves texts alone', () => {
    expect(t('accounts.addHint', { n: 5 })).toContain('۵')
    expect(t('accounts.addHint', { n: '5' })).toContain('5')
    speak('en')
    expect(t('accounts.addHint', { n: 5 })).toContain('5')
  })

  it('does not scan what it has put in', () => {
    expect(tDynamic('{a}{b}', { a: '{b}', b: 'x' })).toBe('{b}x')
  })

  it('leaves a placeholder without a value standing', () => {
    expect(tRaw('accounts.addHint')).toContain('{n}')
    expect(tDynamic('accounts.addHint', {})).toContain('{n}')
  })

  it('gives an unknown key back', () => {
    expect(tDynamic('srv.nothing')).toBe('srv.nothing')
    expect(tDynamic('toString')).toBe('toString')
  })

  it('keeps the singular for exactly one', () => {
    speak('en')
    expect([1, 0, 1.5, -1].map((n) => tp('srv.members', n))).toEqual([
      '1 member',
      '0 members',
      '1.5 members',
      '-1 members',
    ])
    expect(tp('srv.members', 3, { n: 'many' })).toBe('many members')
  })

  it('changes digits and nothing else', () => {
    expect(localDigits(-12.5)).toBe('-۱۲.۵')
  })
})

describe('the tables', () => {
  const holes = (text: string) => (text.match(/\{\w+\}/g) ?? []).sort()

  it('hold the keys of every group, none of them twice', async () => {
    const files = readdirSync(new URL('./texts', import.meta.url))
    const modules: object[] = await Promise.all(
      files.map((file) => import(`./texts/${file.replace('.ts', '')}.ts`)),
    )
    const written = modules.flatMap((module) => Object.values(module).flatMap(Object.keys))
    expect(Object.keys(textTables).sort()).toEqual(written.sort())
  })

  it('say the same in both languages', () => {
    for (const [key, { fa, en }] of Object.entries(textTables)) {
      expect(holes(fa), key).toEqual(holes(en))
      expect(fa.trim() && en.trim(), key).toBeTruthy()
      expect(fa, key).not.toMatch(/[كي٠-٩?,;]/)
    }
  })
})
