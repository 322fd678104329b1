import { beforeEach, expect, it } from 'vitest'
import { channelTag, detectDirection, isolate } from './direction'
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

it('shortens a tag by characters', () => {
  expect(channelTag('😀'.repeat(24), 24)).toBe(`\u2068#${'😀'.repeat(24)}\u2069`)
  expect(channelTag('😀'.repeat(30), 24)).toBe(`\u2068#${'😀'.repeat(24)}…\u2069`)
  expect(channelTag(null)).toBe('\u2068#\u2069')
  expect(isolate(undefined)).toBe('\u2068\u2069')
})
