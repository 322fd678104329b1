import { expect, it } from 'vitest'
import { codeKey, musicErrorKey, optionErrorKey, SERVER_ERRORS } from './codeTexts'

it('has words for codes it does not know', () => {
  expect(codeKey(SERVER_ERRORS, 'owner_only', 'srv.error')).toBe('srv.errOwnerOnly')
  expect(codeKey(SERVER_ERRORS, 'toString', 'srv.error')).toBe('srv.error')
  expect(musicErrorKey('new_code')).toBe('music.err.server')
  expect(optionErrorKey('new_reason')).toBe('apps.why.type')
})
