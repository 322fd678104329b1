import { isolateLtr } from '@/i18n/direction'
import { isFa } from '@/i18n/langState'
import { fixedPattern, sentencePattern, withoutJoiners } from '@/i18n/sentences'
import { faText, t, tDynamic, type TextKey } from '@/i18n/text'
import type { Message } from '@/messaging/messages/records'

type Values = Record<string, string>

/** Takes the values out of a notice; null when one is missing. */
type Reader = (content: string, firstLine: Values) => Values | null

/** A value as the service writes it, with the marks that keep its direction. */
const ISOLATED = /[\u2066\u2068][^\u2066-\u2069]*\u2069/g

const linesOf = (text: string) => text.split('\n')

/** A pattern for the words before the first placeholder of the line that holds `{hole}`. */
function labelPattern(key: TextKey, hole: string): string {
  const line = linesOf(faText(key)).find((candidate) => candidate.includes(`{${hole}}`)) ?? ''
  return fixedPattern(line.slice(0, line.indexOf('{')))
}

/** What stands behind that label in the notice. */
function labelled(content: string, key: TextKey, hole: string): string {
  return new RegExp(`^${labelPattern(key, hole)}(.*)$`, 'm').exec(content)?.[1] ?? ''
}

const isolatedIn = (text: string): string[] => text.match(ISOLATED) ?? []

/** The words of the service among the values have a translation. */
function translated(words: string, keys: readonly TextKey[]): string | null {
  const key = keys.find((candidate) => withoutJoiners(faText(candidate)) === withoutJoiners(words))
  return key ? tDynamic(key) : null
}

function deviceName(isolated: string): string {
  const known = translated(isolated.slice(1, -1), ['chat.svc.unknownDevice', 'chat.svc.browser'])
  return known === null ? isolated : isolateLtr(known)
}

function readDeviceAndIp(content: string, key: TextKey): Values | null {
  const [device, ip] = isolatedIn(labelled(content, key, 'device'))
  return device && ip ? { device: deviceName(device), ip } : null
}

const readLoginCode: Reader = (content, { code = '' }) => {
  const from = readDeviceAndIp(content, 'chat.svc.loginCode')
  return from && /^[0-9]+$/.test(code) ? { ...from, code } : null
}

const readNewLogin: Reader = (content) => {
  const key = 'chat.svc.newLogin'
  const [device] = isolatedIn(labelled(content, key, 'device'))
  const [ip] = isolatedIn(labelled(content, key, 'ip'))
  const words = labelled(content, key, 'method')
  const method = translated(words, ['chat.svc.methodCode', 'chat.svc.methodPassword'])
  return device && ip && method ? { device: deviceName(device), ip, method } : null
}

const readAbroadRequest: Reader = (content) => {
  const key = 'chat.svc.abroadRequest'
  const user = labelled(content, key, 'user')
  const closing = linesOf(faText(key)).at(-1) ?? ''
  const beforeColon = fixedPattern(closing.slice(0, closing.indexOf(': ') + 2))
  const queueLine = `\n${labelPattern('chat.svc.abroadWaiting', 'count')}([^\n]*)`
  // The note is free text of several lines, so only what follows tells where it ends.
  const notePattern = `\n${labelPattern(key, 'note')}([^]*?)(?:${queueLine})?\n\n${beforeColon}`
  const [, note, queue = ''] = new RegExp(notePattern).exec(content) ?? []
  if (!/^\u2066.*\u2069$/.test(user) || note === undefined) return null

  const [count] = isolatedIn(queue)
  return { user, note, waiting: count ? `\n${t('chat.svc.abroadWaiting', { count })}` : '' }
}

const asInFirstLine: Reader = (_, firstLine) => firstLine

/** In the order in which they are tried. */
const SERVICE_NOTICES: readonly [TextKey, Reader][] = [
  ['chat.svc.welcome', asInFirstLine],
  ['chat.svc.loginCode', readLoginCode],
  ['chat.svc.newLogin', readNewLogin],
  ['chat.svc.passwordChanged', (content) => readDeviceAndIp(content, 'chat.svc.passwordChanged')],
  ['chat.svc.phoneAdded', asInFirstLine],
  ['chat.svc.emailAdded', asInFirstLine],
  ['chat.svc.phoneRemoved', asInFirstLine],
  ['chat.svc.emailRemoved', asInFirstLine],
  ['chat.svc.lockout', asInFirstLine],
  ['chat.svc.abroadApproved', asInFirstLine],
  ['chat.svc.abroadRejected', asInFirstLine],
  ['chat.svc.abroadRequest', readAbroadRequest],
]

const firstLinePatterns = new Map<TextKey, RegExp>()

function firstLinePattern(key: TextKey): RegExp {
  const pattern = firstLinePatterns.get(key) ?? sentencePattern(linesOf(faText(key))[0] ?? '')
  firstLinePatterns.set(key, pattern)
  return pattern
}

/** The notices of the official chat are stored in Persian; in English a known one is told again. */
export function serviceNoticeText(content: string | null | undefined): string {
  if (typeof content !== 'string') return ''
  if (!content || isFa()) return content
  const firstLine = linesOf(content)[0] ?? ''
  for (const [key, read] of SERVICE_NOTICES) {
    const match = firstLinePattern(key).exec(firstLine)
    if (!match) continue
    const values = read(content, { ...match.groups })
    return values ? tDynamic(key, values) : content
  }
  return content
}

/** A message of the official chat with the words that stand in its bubble. Marks for others of its words go. */
export const asToldHere = (message: Message): Message => ({
  ...message,
  content: serviceNoticeText(message.content),
  meta: message.meta && { ...message.meta, mentions: undefined, emojis: undefined },
})
