import { router } from 'expo-router'
import type { Message } from '@/messaging/messages/records'
import { reportPreview } from './abuseReportRules'

/** As the route "/abuse-report" takes them. */
export interface AbuseReportParams {
  kind: 'message' | 'user'
  messageId?: string
  userId: string
  name: string
  username: string
  text?: string
  preview?: string
}

const open = (params: AbuseReportParams) => router.push({ pathname: '/abuse-report', params: { ...params } })

export function openMessageReport(message: Message): void {
  const { id, senderId, senderName, senderUsername } = message
  const { text, kind } = reportPreview(message)
  open({
    kind: 'message',
    messageId: String(id),
    userId: senderId ? String(senderId) : '',
    name: senderName || senderUsername || '',
    username: senderUsername || '',
    text,
    preview: kind,
  })
}

interface ReportedUser {
  id: number
  displayName?: string | null
  username?: string | null
}

export function openUserReport({ id, displayName, username }: ReportedUser): void {
  open({
    kind: 'user',
    userId: String(id),
    name: displayName || username || '',
    username: username || '',
  })
}
