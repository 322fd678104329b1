import { LIMITS } from '@/core/protocol'
import type { AbuseReport } from '@/core/service/apiPeople'
import { firstCharacters, singleSpaced } from '@/core/textCut'
import { readId } from '@/core/unknownValues'
import { codeKey, type CodeTexts, REPORT_ERRORS } from '@/i18n/codeTexts'
import type { TextKey } from '@/i18n/text'
import type { Message } from '@/messaging/messages/records'
import { isVoiceNote } from '@/messaging/messages/voiceWave'
import type { IconName } from '@/ui/iconPaths'

export const REPORT_NOTE_MAX = LIMITS.reportNote
const PREVIEW_MAX = 140

export const REPORT_REASONS = [
  { reason: 'scam', text: 'abuse.reason.scam', icon: 'badge-alert' },
  { reason: 'unethical', text: 'abuse.reason.unethical', icon: 'shield-alert' },
  { reason: 'violence', text: 'abuse.reason.violence', icon: 'skull' },
  { reason: 'spam', text: 'abuse.reason.spam', icon: 'chat-alert' },
  { reason: 'false', text: 'abuse.reason.false', icon: 'warning' },
] as const satisfies { reason: AbuseReport['reason']; text: TextKey; icon: IconName }[]

export type ReportReason = (typeof REPORT_REASONS)[number]

type PreviewKind = 'text' | 'image' | 'video' | 'voice' | 'file'

export interface ReportPreview {
  text: string
  kind: PreviewKind
}

type ReportableMessage = Pick<Message, 'id' | 'type' | 'senderId'> &
  Partial<Pick<Message, 'isDeleted' | 'sending' | 'failed' | 'senderIsBot' | 'webhook' | 'botApp' | 'meta'>>

interface ReportableUser {
  id?: number
  username?: string | null
  isSystem?: boolean
  isBot?: boolean
  botApp?: boolean | object
  accountState?: string
}

/** `service` and `saved` tell that the chat is the official one or the user's own saved messages. */
export function canReportMessage(
  message: ReportableMessage | null | undefined,
  myId: number | null | undefined,
  { service = false, saved = false }: { service?: boolean; saved?: boolean } = {},
): boolean {
  if (!message || service || saved) return false
  if (!(message.id > 0) || message.isDeleted || message.sending || message.failed) return false
  if (message.type === 'system' || message.meta?.bot) return false
  const speaksForPerson = message.webhook?.id || message.botApp
  if (message.senderIsBot && !speaksForPerson) return false
  return Boolean(message.senderId) && message.senderId !== myId
}

export function canReportUser(
  user: ReportableUser | null | undefined,
  myId: number | null | undefined,
): boolean {
  if (!user?.id || user.id === myId) return false
  if (user.isSystem || (user.isBot && !user.botApp)) return false
  return user.accountState !== 'deleted' && !/^deleted_\d+$/.test(user.username ?? '')
}

function previewKind(message: Pick<Message, 'meta'> & { type: string }): PreviewKind {
  if (isVoiceNote(message)) return 'voice'
  const { type } = message
  return type === 'file' || type === 'image' || type === 'video' ? type : 'text'
}

export function reportPreview(
  message: Pick<Message, 'type' | 'content' | 'meta' | 'albumId'> | null,
): ReportPreview {
  if (!message) return { text: '', kind: 'text' }
  const kind = previewKind(message)
  if (kind !== 'text' && !message.albumId) return { text: '', kind }
  const text = typeof message.content === 'string' ? singleSpaced(message.content) : ''
  return { text: firstCharacters(text, PREVIEW_MAX), kind }
}

const KIND_KEYS: CodeTexts = {
  image: 'abuse.kindPhoto',
  video: 'abuse.kindVideo',
  voice: 'abuse.kindVoice',
  file: 'abuse.kindFile',
}

export const previewKindKey = (kind: string): TextKey => codeKey(KIND_KEYS, kind, 'abuse.kindMessage')

/** Whom or what the screen reports. */
export interface ReportTarget {
  kind: 'message' | 'user'
  messageId: number
  /** Of a message: its sender. 0 when not known. */
  userId: number
  name: string
  username: string | null
  text: string
  preview: string
}

/** Reads what the route was opened with. */
export function reportTargetOf(
  params: Readonly<Record<string, string | string[] | undefined>>,
): ReportTarget {
  const textOf = (name: string) => {
    const value = params[name]
    return (Array.isArray(value) ? value[0] : value) ?? ''
  }
  const username = textOf('username')
  return {
    kind: textOf('kind') === 'user' ? 'user' : 'message',
    messageId: readId(textOf('messageId')),
    userId: readId(textOf('userId')),
    name: textOf('name') || username,
    username: username || null,
    text: textOf('text'),
    preview: textOf('preview') || 'text',
  }
}

export const reportErrorKey = (code: string | null | undefined): TextKey =>
  codeKey(REPORT_ERRORS, code, 'abuse.failed')

/** The note as it is sent; undefined when there is nothing in it. */
export const reportNote = (text: string): string | undefined =>
  firstCharacters(text.trim(), REPORT_NOTE_MAX) || undefined
