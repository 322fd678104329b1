import type { RemovalState, Time } from '@/core/protocol'
import { SITE_URL } from '@/core/service/serviceAddress'
import { isRecord } from '@/core/unknownValues'
import { persianDigits } from '@/i18n/digits'
import { isolateLtr } from '@/i18n/direction'
import { englishDay } from '@/i18n/format'
import { toJalali } from '@/i18n/jalali'
import type { Lang } from '@/i18n/langState'
import { refusalOf } from './refusal'

export type RemovalMode = 'disable' | 'delete'

/** A way back into an account that was disabled or is being deleted. */
export interface ComeBackStep {
  kind: 'reactivate' | 'restore'
  ticket: string
  /** When the deletion becomes final. */
  deleteAfter: Time | null
}

export function privacyPolicyUrl(lang: Lang, anchor?: string): string {
  return `${SITE_URL}${lang === 'en' ? '/en' : ''}/privacy${anchor ? `#${anchor}` : ''}`
}

export function removalModeOf(parameter: string | string[] | undefined): RemovalMode {
  const mode = Array.isArray(parameter) ? parameter[0] : parameter
  return mode === 'disable' ? 'disable' : 'delete'
}

export function usernameMatches(typed: string, username: string | null | undefined): boolean {
  return Boolean(username) && typed.trim().replace(/^@/, '').toLowerCase() === username?.toLowerCase()
}

export function removalBlocked(mode: RemovalMode, info: RemovalState | null): boolean {
  return mode === 'delete' && info !== null && (info.isAdmin || info.ownedServers.length > 0)
}

export const readOwnedServers = (servers: readonly unknown[]): RemovalState['ownedServers'] =>
  servers.flatMap((server) =>
    isRecord(server) && typeof server.id === 'number'
      ? [{ id: server.id, name: String(server.name ?? '') }]
      : [],
  )

/** The servers that keep the account from being deleted; null when that is not what was refused. */
export function ownedServersOf(error: unknown): RemovalState['ownedServers'] | null {
  const { code, data } = refusalOf(error)
  return code === 'owns_servers' && Array.isArray(data.servers) ? readOwnedServers(data.servers) : null
}

export function comeBackStepOf(error: unknown): ComeBackStep | null {
  const { code, data } = refusalOf(error)
  const step = (kind: ComeBackStep['kind'], ticket: unknown, deleteAfter: unknown): ComeBackStep | null =>
    typeof ticket === 'string' && ticket
      ? { kind, ticket, deleteAfter: typeof deleteAfter === 'string' ? deleteAfter : null }
      : null
  if (code === 'account_disabled') return step('reactivate', data.reactivateTicket, null)
  if (code === 'account_pending_deletion') return step('restore', data.restoreTicket, data.deleteAfter)
  return null
}

export function comeBackEnds(error: unknown): boolean {
  const { code } = refusalOf(error)
  return code === 'ticket_expired' || code === 'account_deleted'
}

/** A day of the device's calendar; '' without one. */
export function formatDay(date: Date | null, lang: Lang): string {
  if (!date || Number.isNaN(date.getTime())) return ''
  if (lang === 'en') return englishDay(date)
  const parts = toJalali(date.getFullYear(), date.getMonth() + 1, date.getDate())
  return isolateLtr(persianDigits(parts.map((part) => String(part).padStart(2, '0')).join('/')))
}
