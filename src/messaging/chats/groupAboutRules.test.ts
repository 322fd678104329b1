import { expect, it } from 'vitest'
import { aboutChanged, aboutLength, aboutToSend, aboutTooLong, withGroupAbout } from './groupAboutRules'

it('counts characters, not units', () => {
  expect(aboutLength(` ${'😀'.repeat(30)} `)).toBe(30)
  expect(aboutTooLong(` ${'a'.repeat(300)} `)).toBe(false)
  expect(aboutTooLong('a'.repeat(301))).toBe(true)
})

it('sends one form of each text', () => {
  expect(aboutToSend(' one\r\ntwo\rthree ')).toBe('one\ntwo\nthree')
  expect(aboutToSend('  ')).toBeNull()
  expect(aboutChanged(' a\r\nb', 'a\nb')).toBe(false)
  expect(aboutChanged('', null)).toBe(false)
})

it('applies what an event says, and only that', () => {
  const row = { description: 'old' }
  expect(withGroupAbout(row, undefined)).toBe(row)
  expect(withGroupAbout(row, 'old')).toBe(row)
  expect(withGroupAbout(row, '')).toEqual({ description: null })
})
