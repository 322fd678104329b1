import { beforeEach, expect, it } from 'vitest'
import { useLangStore } from '@/i18n/langState'
import type { TextKey } from '@/i18n/text'
import { textTables } from '@/i18n/textTables'
import { serviceNoticeText } from './serviceNoticeText'

const ltr = (text: string) => `\u2066${text}\u2069`
const written = (lang: 'fa' | 'en', key: TextKey, values: Record<string, string> = {}) =>
  Object.entries(values).reduce<string>(
    (text, [name, value]) => text.replace(`{${name}}`, value),
    textTables[key][lang],
  )
const told = (key: TextKey, values?: Record<string, string>) => serviceNoticeText(written('fa', key, values))

beforeEach(() => useLangStore.setState({ lang: 'en' }))

const from = { device: ltr('Firefox'), ip: ltr('10.0.0.1') }

it.each<[TextKey, Record<string, string>]>([
  ['chat.svc.welcome', {}],
  ['chat.svc.loginCode', { ...from, code: '123456' }],
  ['chat.svc.passwordChanged', from],
  ['chat.svc.phoneAdded', { value: ltr('0912') }],
  ['chat.svc.emailRemoved', { value: ltr('a@b.c') }],
  ['chat.svc.lockout', {}],
  ['chat.svc.abroadApproved', {}],
  ['chat.svc.abroadRejected', {}],
])('tells %s in English', (key, values) => {
  expect(told(key, values)).toBe(written('en', key, values))
  const withoutJoiners = written('fa', key, values).replaceAll('\u200c', '')
  expect(serviceNoticeText(withoutJoiners)).toBe(written('en', key, values))
})

it('translates the words of the service among the values', () => {
  const stored = {
    device: ltr(textTables['chat.svc.unknownDevice'].fa),
    ip: from.ip,
    method: textTables['chat.svc.methodCode'].fa,
  }
  const shown = { device: ltr('Unknown device'), ip: from.ip, method: 'One-time code' }
  expect(told('chat.svc.newLogin', stored)).toBe(written('en', 'chat.svc.newLogin', shown))
})

it('keeps the note of a request whole, and the number of those waiting', () => {
  const user = ltr('ali')
  const note = 'خط اول\n\nخط\u200cدوم'
  const queue = (lang: 'fa' | 'en') => `\n${written(lang, 'chat.svc.abroadWaiting', { count: ltr('3') })}`
  expect(told('chat.svc.abroadRequest', { user, note, waiting: queue('fa') })).toBe(
    written('en', 'chat.svc.abroadRequest', { user, note, waiting: queue('en') }),
  )
  expect(told('chat.svc.abroadRequest', { user, note: '', waiting: '' })).toBe(
    written('en', 'chat.svc.abroadRequest', { user, note: '', waiting: '' }),
  )
})

it.each<[string, TextKey, Record<string, string>]>([
  ['a code that is no number', 'chat.svc.loginCode', { ...from, code: '12a' }],
  ['a missing address', 'chat.svc.passwordChanged', { ...from, ip: '' }],
  ['an unknown way to sign in', 'chat.svc.newLogin', { ...from, method: 'چشم' }],
])('leaves a notice with %s as it is', (_, key, values) => {
  expect(told(key, values)).toBe(written('fa', key, values))
})

it('changes nothing in Persian, nor what it does not know', () => {
  expect(serviceNoticeText('خبر تازه')).toBe('خبر تازه')
  useLangStore.setState({ lang: 'fa' })
  expect(told('chat.svc.lockout')).toBe(written('fa', 'chat.svc.lockout'))
})
