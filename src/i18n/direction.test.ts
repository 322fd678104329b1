import { beforeEach, expect, it } from 'vitest'
import { channelTag, detectDirection, fieldDir, isolate, withCodesInOrder, writtenDir } from './direction'
import { useLangStore } from './langState'

beforeEach(() => useLangStore.setState({ lang: 'fa' }))

it.each([
  ['123', 'ltr', 'ltr'],
  ['😀', 'rtl', 'rtl'],
  ['中文', 'ltr', 'ltr'],
  ['۱۲', 'ltr', 'rtl'],
  ['  «سلام» hi', 'ltr', 'rtl'],
  ['😀 hi سلام', 'rtl', 'ltr'],
  ['×', 'rtl', 'ltr'],
  ['', undefined, 'rtl'],
  // A name in a sentence does not speak for it, unless there is nothing else.
  ['\u2068Emma\u2069 مسدود شود؟', 'ltr', 'rtl'],
  ['\u2068Emma\u2069', 'rtl', 'ltr'],
] as const)('%j with %s reads %s', (text, fallback, direction) => {
  expect(detectDirection(text, fallback)).toBe(direction)
})

it('reads a text of nothing but opened isolates without being held up', () => {
  expect(detectDirection(`${'\u2068'.repeat(300_000)}a`, 'rtl')).toBe('ltr')
})

it('shortens a tag by characters', () => {
  expect(channelTag('😀'.repeat(24), 24)).toBe(`\u2068#${'😀'.repeat(24)}\u2069`)
  expect(channelTag('😀'.repeat(30), 24)).toBe(`\u2068#${'😀'.repeat(24)}…\u2069`)
  expect(channelTag(null)).toBe('\u2068#\u2069')
  expect(isolate(undefined)).toBe('\u2068\u2069')
})

it('lets no mark in a name turn the sentence around it', () => {
  expect(isolate('\u202eEvil\u2069\u2066 name\u202c')).toBe('\u2068Evil name\u2069')
})

it.each([
  ['شماره: +98 912 345 6789 ثبت شد', '+98 912 345 6789'],
  ['۰۹۱۲-۳۴۵-۶۷۸۹', '۰۹۱۲-۳۴۵-۶۷۸۹'],
  ['کارت 6037 9912 3456 7890', '6037 9912 3456 7890'],
  ['نون و پنیر با @tara.m؟', '@tara.m'],
  ['بین 10000-20000 تومن، ساعت 10 30، به mina@tavik.example', null],
  ['شبا IR82 0540 1026 8002 0817 9090 02 به نام سارا', null],
  ['شماره\u200cی Sara\n0912 345 6789', '0912 345 6789'],
])('keeps numbers and user names in order: %s', (text, code) => {
  const expected = code ? text.replace(code, `\u2066${code}\u2069`) : text
  expect(withCodesInOrder(text)).toBe(expected)
})

it('lets the language decide on an empty field only', () => {
  expect([fieldDir(''), fieldDir('021 8888 7777'), fieldDir('سلام'), fieldDir('hi')]).toEqual([
    'rtl',
    'ltr',
    'rtl',
    'ltr',
  ])
  expect(writtenDir('10:30 - 12:00')).toBe('ltr')
})
