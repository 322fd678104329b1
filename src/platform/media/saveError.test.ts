import { expect, it } from 'vitest'
import { saveErrorOf } from './saveError'

it.each([
  ['Unable to download a file: Unable to resolve host "tavik.example"', 'ERR_SAVE_NETWORK'],
  ['Unable to download a file: Software caused connection abort', 'ERR_SAVE_NETWORK'],
  ['Unable to download a file: HTTP 404', 'ERR_SAVE_GONE'],
  ['Unable to download a file: HTTP 500', 'ERR_SAVE_FAILED'],
  ['Unable to download a file: write failed: ENOSPC (No space left on device)', 'ERR_SAVE_FAILED'],
  ['java.net.URISyntaxException: Illegal character in path at index 60', 'ERR_SAVE_FAILED'],
])('takes %j for %s', (words, code) => expect(saveErrorOf(new Error(words)).code).toBe(code))
