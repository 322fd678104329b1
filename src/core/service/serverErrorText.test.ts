import { beforeEach, describe, expect, it } from 'vitest'
import { useLangStore, type Lang } from '@/i18n/langState'
import { textTables } from '@/i18n/textTables'
import { apiErrorText, formErrorText, serverTextKey, serverWordsText } from './serverErrorText'

const speak = (lang: Lang) => useLangStore.setState({ lang })

const failure = (status: number, message: string, more: object = {}) =>
  Object.assign(new Error(message), { status, code: null, retryAfterS: null, ...more })

const UNKNOWN_PERSIAN = 'چیزی که هیچ جدولی ندارد'

beforeEach(() => speak('en'))

describe('serverTextKey', () => {
  it('knows a sentence with and without its joiners, and blanks around it', () => {
    const sentence = textTables['auth.err.uploadQuota'].fa
    expect(sentence).toContain('\u200c')
    expect(serverTextKey(sentence)).toEqual({ key: 'auth.err.uploadQuota' })
    expect(serverTextKey(` ${sentence.replaceAll('\u200c', '')} `)).toEqual({ key: 'auth.err.uploadQuota' })
  })

  it.each(['گروه پر است؛ حداکثر ۲۰۰ عضو', 'گروه پر است؛ حداکثر 200 عضو'])('reads the limit of %s', (text) => {
    expect(serverTextKey(text)).toEqual({ key: 'group.errFull', vars: { n: 200 } })
  })

  it('knows no sentence that differs', () => {
    expect(serverTextKey(`${textTables['srv.errNotFound'].fa}.`)).toBeNull()
    expect(serverTextKey('گروه پر است؛ حداکثر ٢٠٠ عضو')).toBeNull()
  })
})

describe('apiErrorText', () => {
  it.each([
    ['a code', failure(400, UNKNOWN_PERSIAN, { code: 'invalid_contact' }), 'auth.err.invalid_phone'],
    ['a sentence', failure(503, textTables['auth.err.busy'].fa), 'auth.err.busy'],
    [
      'a code before the sentence',
      failure(400, textTables['error.notFound'].fa, { code: 'too_young' }),
      'auth.birthYoung',
    ],
  ] as const)('in English goes by %s', (_, error, key) => {
    expect(apiErrorText(error, 'fallback')).toBe(textTables[key].en)
  })

  it('tells the seconds to wait as a whole number', () => {
    const text = apiErrorText(
      failure(429, UNKNOWN_PERSIAN, { code: 'otp_wait', retryAfterS: 42.4 }),
      'fallback',
    )
    expect(text).toBe(textTables['auth.err.otp_wait'].en.replace('{s}', '42'))
  })

  it('lets the caller word a code, and keeps the others', () => {
    const codes = { rate: 'mod.errRate' } as const
    expect(apiErrorText(failure(429, '', { code: 'rate' }), 'fallback', codes)).toBe(
      textTables['mod.errRate'].en,
    )
    expect(apiErrorText(failure(400, '', { code: 'otp_used' }), 'fallback', codes)).toBe(
      textTables['auth.err.otp_used'].en,
    )
    expect(apiErrorText(failure(400, 'Plain words', { code: 'toString' }), 'fallback', codes)).toBe(
      'Plain words',
    )
  })

  it('never shows unknown Persian in English, nor a bare status in any language', () => {
    expect(apiErrorText(failure(400, UNKNOWN_PERSIAN), 'fallback')).toBe('fallback')
    expect(apiErrorText(failure(502, 'HTTP 502'), 'fallback')).toBe('fallback')
    speak('fa')
    expect(apiErrorText(failure(400, UNKNOWN_PERSIAN, { code: 'otp_wrong' }), 'fallback')).toBe(
      UNKNOWN_PERSIAN,
    )
    expect(apiErrorText(failure(502, 'HTTP 502'), 'fallback')).toBe('fallback')
  })

  it.each([failure(0, 'network'), new Error('x'), 'text', null, undefined, { status: 400, message: 'x' }])(
    'has only the fallback for what is no answer of the service (%s)',
    (value) => expect(apiErrorText(value, 'fallback')).toBe('fallback'),
  )
})

it('words the failures of forms', () => {
  expect(formErrorText(failure(0, 'network'))).toBe(textTables['error.network'].en)
  expect(formErrorText(new TypeError('x is not a function'))).toBe(textTables['common.error'].en)
  expect(formErrorText(failure(400, UNKNOWN_PERSIAN))).toBe(textTables['common.error'].en)
})

it.each(['fa', 'en'] as const)('has the fallback for no sentence (%s)', (lang) => {
  speak(lang)
  expect(serverWordsText('', 'fallback')).toBe('fallback')
  expect(serverWordsText(null, 'fallback')).toBe('fallback')
})
