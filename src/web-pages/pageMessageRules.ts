import { WEB_URL } from '@/core/service/serviceAddress'
import { clip } from '@/core/textCut'
import { parseJson, readId, recordOrNull, textOf } from '@/core/unknownValues'
import { bareHost, parseUrl } from './webPageRules'

type VoiceOp = 'hello' | 'join' | 'leave' | 'mute' | 'deafen'

export interface VoiceRequest {
  type: 'voice'
  op: VoiceOp
  /** 0 for none. */
  channelId: number
  name: string
  on: boolean
}

/** What a web page tells the app. */
export type PageMessage =
  | { type: 'ready' | 'path'; path: string }
  | { type: 'leave'; path: string; url: string }
  | { type: 'open'; url: string }
  | { type: 'copy' | 'note'; text: string }
  | { type: 'back'; handled: boolean }
  | { type: 'boot-failed'; message: string }
  | VoiceRequest

const VOICE_OPS: readonly unknown[] = ['hello', 'join', 'leave', 'mute', 'deafen'] satisfies VoiceOp[]
const LONGEST_NAME = 100
const LONGEST_NOTE = 300

type Fields = Partial<Record<string, unknown>>

const READERS: Record<PageMessage['type'], (fields: Fields) => PageMessage | null> = {
  ready: ({ path }) => ({ type: 'ready', path: textOf(path) }),
  path: ({ path }) => ({ type: 'path', path: textOf(path) }),
  leave: ({ path, url }) => ({ type: 'leave', path: textOf(path), url: textOf(url) }),
  open: ({ url }) => ({ type: 'open', url: textOf(url) }),
  copy: (fields) => ({ type: 'copy', text: textOf(fields.text) }),
  note: (fields) => ({ type: 'note', text: clip(textOf(fields.text), LONGEST_NOTE) }),
  back: ({ handled }) => ({ type: 'back', handled: handled === true }),
  'boot-failed': ({ message }) => ({ type: 'boot-failed', message: textOf(message) }),
  voice: ({ op, channelId: id, name, on }) =>
    VOICE_OPS.includes(op)
      ? {
          type: 'voice',
          op: op as VoiceOp,
          channelId: readId(id),
          name: clip(textOf(name), LONGEST_NAME),
          on: on === true,
        }
      : null,
}

export function parsePageMessage(raw: string): PageMessage | null {
  const fields = recordOrNull(parseJson(raw))
  if (fields?.tavik !== 1) return null
  const { type } = fields
  if (typeof type !== 'string' || !Object.hasOwn(READERS, type)) return null
  return READERS[type as PageMessage['type']](fields)
}

/**
 * Reads a message when its sender may send it. `sender`: the address of the page that posted it; the page
 * that hands over the session may stand under none, and has one thing to tell.
 */
export function messageFrom(sender: string, raw: string, webOrigin = WEB_URL): PageMessage | null {
  const page = parseUrl(sender)
  const site = parseUrl(webOrigin)
  if (page && site && bareHost(page.host) !== bareHost(site.host)) return null
  const message = parsePageMessage(raw)
  return page || message?.type === 'boot-failed' ? message : null
}
