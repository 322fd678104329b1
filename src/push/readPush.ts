import { readId, recordOrNull } from '@/core/unknownValues'

/** What a push says, as far as it can be told. */
type PushNews =
  | { kind: 'call'; conversationId: number; account: number; name: string; group: string; video: boolean }
  | { kind: 'callOver'; conversationId: number; account: number }
  | {
      kind: 'message'
      conversationId: number
      account: number
      name: string
      group: string
      messageKind: string
      preview: string
      avatar: string
    }

type Fields = Record<string, unknown>

const OVER = /cancel|end|miss|reject|answered/i

function text(fields: Fields, ...names: string[]): string {
  for (const name of names) {
    const value = fields[name]
    if (typeof value === 'string' && value.trim()) return value.trim()
    if (typeof value === 'number') return String(value)
  }
  return ''
}

const id = (fields: Fields, ...names: string[]): number => readId(text(fields, ...names))

/** Nothing lays down what a push carries, so it is read by every name that the service uses elsewhere. */
export function readPush(data: unknown): PushNews | null {
  const fields = recordOrNull(data)
  if (!fields) return null
  const conversationId = id(fields, 'conversationId', 'conversation_id', 'chatId')
  if (!conversationId) return null
  const account = id(fields, 'account', 'recipientId', 'userId', 'to')
  const type = text(fields, 'type', 'event', 'kind')
  const group = text(fields, 'groupName')
  if (/call/i.test(type)) {
    if (OVER.test(type)) return { kind: 'callOver', conversationId, account }
    const name = text(fields, 'callerName', 'senderName', 'title')
    return {
      kind: 'call',
      conversationId,
      account,
      name,
      group,
      video: text(fields, 'callType') === 'video',
    }
  }
  return {
    kind: 'message',
    conversationId,
    account,
    name: text(fields, 'senderName', 'title'),
    group,
    messageKind: text(fields, 'messageType', 'messageKind'),
    preview: text(fields, 'preview', 'body', 'content'),
    avatar: text(fields, 'senderAvatar', 'avatar'),
  }
}
