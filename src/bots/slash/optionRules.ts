import type { AppCommand, AppOption } from '@/core/protocol'
import { readId } from '@/core/unknownValues'
import { asciiDigits } from '@/i18n/digits'

/** As it was typed or picked. */
export type FormValue = string | number | boolean
/** By option; bots name their options as they please. */
export type FormValues = ReadonlyMap<string, FormValue>

export interface OptionFault {
  /** missing, length, type, range or choice; the service may have others. */
  error: string
  option: string
}

export type CheckResult = { ok: true; options: Record<string, FormValue> } | ({ ok: false } & OptionFault)

/** Code points in any text. */
export const OPTION_TEXT_MAX = 2000

const INTEGER = /^-?\d{1,16}$/
const NUMBER = /^-?(\d+\.?\d*|\.\d+)(e-?\d+)?$/i
/** Control characters but line breaks, and marks that nobody sees. Persian words need their joiners. */
const UNSEEN = /(?!\n)\p{Cc}|[\u200b\u200e\u200f\u202a-\u202e\u2066-\u2069\ufeff]/gu
const JOINERS = /[\u200c\u200d]/g

/** Digits and decimal point as options want them. */
export const latinDigits = (text: string): string => asciiDigits(text).replaceAll('\u066b', '.')

type Read = { value: FormValue } | { error: string } | null

function readText({ minLength = 0, maxLength = OPTION_TEXT_MAX }: AppOption, raw: FormValue): Read {
  const value = String(raw).replace(UNSEEN, '').trim()
  if (!value.replace(JOINERS, '').trim()) return null
  const length = [...value].length
  const isFitting = length >= minLength && length <= Math.min(maxLength, OPTION_TEXT_MAX)
  return isFitting ? { value } : { error: 'length' }
}

function readNumber({ type, minValue = -Infinity, maxValue = Infinity }: AppOption, raw: FormValue): Read {
  const typed = String(raw).trim()
  const value = Number(typed)
  const isValid = type === 'integer' ? INTEGER.test(typed) && Number.isSafeInteger(value) : NUMBER.test(typed)
  if (!isValid || !Number.isFinite(value)) return { error: 'type' }
  return value < minValue || value > maxValue ? { error: 'range' } : { value }
}

/** null for a value that is not there. */
function readValue(option: AppOption, raw: FormValue | undefined): Read {
  if (raw === undefined || (typeof raw === 'string' && !raw.trim())) return null
  if (option.type === 'string') return readText(option, raw)
  if (option.type === 'integer' || option.type === 'number') return readNumber(option, raw)
  if (option.type === 'boolean') return typeof raw === 'boolean' ? { value: raw } : { error: 'type' }
  const id = typeof raw === 'boolean' ? 0 : readId(raw)
  return id ? { value: id } : { error: 'type' }
}

/** The values as the service wants them, or the first that is not right. */
export function checkValues(cmd: AppCommand, values: FormValues): CheckResult {
  const options: [string, FormValue][] = []
  for (const option of cmd.options ?? []) {
    const { name, required, choices } = option
    const read = readValue(option, values.get(name))
    if (!read) {
      if (required) return { ok: false, error: 'missing', option: name }
      continue
    }
    if ('error' in read) return { ok: false, error: read.error, option: name }
    if (choices && !choices.some(({ value }) => value === read.value)) {
      return { ok: false, error: 'choice', option: name }
    }
    options.push([name, read.value])
  }
  return { ok: true, options: Object.fromEntries(options) }
}
