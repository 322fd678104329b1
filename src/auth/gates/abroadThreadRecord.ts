import type { AbroadThread } from '@/core/protocol'
import { isRecord, textOf, textOrNull } from '@/core/unknownValues'

type ThreadMessage = AbroadThread['messages'][number]

function readMessage(value: unknown, place: number): ThreadMessage[] {
  if (!isRecord(value)) return []
  const { id, from, kind, body } = value
  return [
    {
      id: typeof id === 'number' || typeof id === 'string' ? id : `at ${place}`,
      from: from === 'applicant' ? 'applicant' : 'team',
      kind: kind === 'approved' || kind === 'rejected' ? kind : 'message',
      body: textOf(body),
    },
  ]
}

export function readAbroadThread(answer: object): AbroadThread {
  const { status, email, canReply, messages } = answer as Record<string, unknown>
  return {
    status: textOf(status),
    email: textOrNull(email),
    canReply: canReply === true,
    messages: Array.isArray(messages) ? messages.flatMap(readMessage) : [],
  }
}
