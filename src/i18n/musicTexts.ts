import { isolate } from './direction'
import { isTextKey, localDigits, tDynamic } from './text'

type CardValue = string | number | null | undefined

/**
 * Fills the text of a music card. A missing value leaves nothing behind, and titles keep their own direction:
 * bots send what they please.
 */
export function fillCard(
  template: string | null | undefined,
  values: Readonly<Record<string, CardValue>>,
): string {
  return (template ?? '').replace(/\{(\w+)\}/g, (_, name: string) => {
    const value = values[name]
    if (value == null) return ''
    const isClock = /^\d+(:\d+)+$/.test(String(value))
    return typeof value === 'number' || isClock ? localDigits(value) : isolate(String(value))
  })
}

/** The words of a notice of the music bot; null for a notice that this app does not know. */
export function musicNoticeText(
  code: string,
  params: Readonly<Record<string, CardValue>> = {},
): string | null {
  const key = `music.n.${code}`
  if (!isTextKey(key)) return null
  const reasonKey = `music.reason.${params.reason}`
  const reason = isTextKey(reasonKey) ? tDynamic(reasonKey) : params.reason
  return fillCard(tDynamic(key), { ...params, reason })
}
