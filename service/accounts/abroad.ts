import { LIMITS, type AbroadThread } from '@/core/protocol'
import type { Fields } from '../base/fields'
import { refuseCode } from '../base/refusal'
import { sentence } from '../base/sentences'
import type { Service } from '../base/service'
import { nextId, type Account } from '../base/world'
import { isEmail } from './accountRules'
import { isolated, writeOfficial } from './officialChat'

interface AbroadRequest {
  note: string
  email: string
}

/** Reads a request to do without an Iranian number, in fields of either name. */
export function readAbroadRequest(body: Fields, noteField: string, emailField: string): AbroadRequest {
  const note = body.optionalText(noteField, 2000)?.trim() ?? ''
  if (note.length < LIMITS.abroadNoteMin || note.length > LIMITS.abroadNote) refuseCode('abroad_note')
  return { note, email: readEmail(body, emailField) }
}

export function readEmail(body: Fields, field: string): string {
  const email = body.optionalText(field, 1000)?.trim().toLowerCase() ?? ''
  return isEmail(email) ? email : refuseCode('invalid_email')
}

/** The account waits until an administrator answers; administrators learn it in their official chat. */
export function requestAbroad(service: Service, account: Account, { note, email }: AbroadRequest): void {
  const earlier = account.abroad?.messages ?? []
  const message = { id: nextId(service.world), from: 'applicant', kind: 'message', body: note } as const
  account.abroad = { status: 'pending', email, canReply: true, messages: [...earlier, message] }
  Object.assign(account.user, { email, awaitingApproval: true, abroadStatus: 'pending' })

  const accounts = [...service.world.accounts.values()]
  const count = accounts.filter((other) => other.user.abroadStatus === 'pending').length
  const waiting = count > 1 ? `\n${sentence('chat.svc.abroadWaiting', { count })}` : ''
  const values = { user: isolated(`@${account.user.username}`), note: isolated(note), waiting }
  for (const admin of accounts.filter((other) => other.isAdmin)) {
    writeOfficial(service, admin, 'chat.svc.abroadRequest', values)
  }
}

/** An administrator's answer. */
export function answerAbroad(service: Service, account: Account, approved: boolean, body = ''): void {
  const thread = threadOf(account)
  const kind = approved ? 'approved' : 'rejected'
  thread.messages.push({ id: nextId(service.world), from: 'team', kind, body })
  thread.status = kind
  Object.assign(account.user, {
    awaitingApproval: false,
    abroadStatus: approved ? null : 'rejected',
    needsContact: !approved && account.user.phone === null,
    contactDeadline: null,
  })
  writeOfficial(service, account, approved ? 'chat.svc.abroadApproved' : 'chat.svc.abroadRejected')
}

export function threadOf(account: Account): AbroadThread {
  account.abroad ??= { status: '', email: account.user.email, canReply: false, messages: [] }
  return account.abroad
}
