import { persianDigits } from './digits'
import { getLang, isFa } from './langState'
import { textTables, type HolesOf, type PluralKey, type TextKey } from './textTables'

export type { PluralKey, TextKey } from './textTables'

type TextValue = string | number
export type TextVars = Readonly<Record<string, TextValue | undefined>>

type NeededVars<Names extends string> = [Names] extends [never] ? [] : [vars: Record<Names, TextValue>]

/** Placeholders are checked when the key is known at compile time. */
type VarsOf<Key extends TextKey> = TextKey extends Key ? [vars?: TextVars] : NeededVars<HolesOf<Key>>

type PluralVarsOf<Base extends PluralKey> = PluralKey extends Base
  ? [vars?: TextVars]
  : [Exclude<HolesOf<`${Base}_other`>, 'n'>] extends [never]
    ? [vars?: { n?: TextValue }]
    : [vars: Record<Exclude<HolesOf<`${Base}_other`>, 'n'>, TextValue> & { n?: TextValue }]

const tables: Readonly<Record<string, { fa: string; en: string }>> = textTables

export function localDigits(value: TextValue): string {
  return isFa() ? persianDigits(String(value)) : String(value)
}

function fill(text: string, vars: TextVars): string {
  return text.replace(/\{(\w+)\}/g, (hole, name: string) => {
    const value = vars[name] ?? hole
    return typeof value === 'number' ? localDigits(value) : value
  })
}

export const isTextKey = (key: string): key is TextKey => Object.hasOwn(tables, key)

/** For keys built at run time, from a code of the service for instance. An unknown key is its own text. */
export function tDynamic(key: string, vars?: TextVars): string {
  const text = isTextKey(key) ? textTables[key][getLang()] : key
  return vars ? fill(text, vars) : text
}

/** The text with its placeholders left in, for screens that split it there. */
export const tRaw = (key: TextKey): string => tDynamic(key)

/** The text in the current language. Numbers get local digits, text values stay as they are. */
export function t<Key extends TextKey>(key: Key, ...[vars]: VarsOf<Key>): string {
  return tDynamic(key, vars)
}

/** The text for a count, which also fills `{n}`. */
export function tp<Base extends PluralKey>(key: Base, n: number, ...[vars]: PluralVarsOf<Base>): string {
  return tDynamic(`${key}_${n === 1 ? 'one' : 'other'}`, { n, ...vars })
}

/** The Persian text whatever the language, to recognise the sentences that the service writes. */
export function faText(key: TextKey): string
export function faText(key: string): string | undefined
export function faText(key: string): string | undefined {
  return isTextKey(key) ? textTables[key].fa : undefined
}
