import type { ServerDetail, ServerMember, ServerRole, VoicePerson } from '@/core/protocol'
import type { TextKey } from '@/i18n/text'
import { can, myPerms, outranksMember, P, topOf } from '@/messaging/channels/permissionRules'

type MaybeDetail = ServerDetail | null | undefined
type MaybeId = number | null | undefined

/** For how long a member can be held back. */
export const TIMEOUT_OPTIONS = [
  { key: 'mod.for60s', seconds: 60 },
  { key: 'mod.for5m', seconds: 300 },
  { key: 'mod.for10m', seconds: 600 },
  { key: 'mod.for1h', seconds: 3600 },
  { key: 'mod.for1d', seconds: 86_400 },
  { key: 'mod.for1w', seconds: 604_800 },
] as const satisfies { key: TextKey; seconds: number }[]

const isOwner = (detail: MaybeDetail, userId: MaybeId) => Boolean(userId) && detail?.ownerId === userId

/** The highest position among my roles, as the service counts it where it says so. */
export function myTop(detail: MaybeDetail, myId: MaybeId): number {
  if (!detail) return 0
  if (isOwner(detail, myId)) return Infinity
  return detail.myTopPosition ?? topOf(detail.roles, detail.myRoleIds)
}

const isAssignable = ({ isDefault, managed, botId }: ServerRole) => !isDefault && !managed && !botId

/** The roles that are given by hand, the highest first. */
export const assignableRoles = (roles: readonly ServerRole[]): ServerRole[] =>
  roles.filter(isAssignable).sort((a, b) => (b.position || 0) - (a.position || 0))

/** Nobody gives or takes what stands at their own height or allows more than they may. */
export function canGiveRole(detail: MaybeDetail, myId: MaybeId, role: ServerRole): boolean {
  if (!detail || !isAssignable(role) || !can(detail, P.MANAGE_ROLES)) return false
  if ((role.position || 0) >= myTop(detail, myId)) return false
  const bits = role.permissions || 0
  return (myPerms(detail) & bits) === bits
}

export interface RoleChoice {
  role: ServerRole
  has: boolean
  /** The user may give or take it. */
  editable: boolean
}

export const roleChoices = (detail: MaybeDetail, myId: MaybeId, ids: readonly number[]): RoleChoice[] =>
  assignableRoles(detail?.roles ?? []).map((role) => ({
    role,
    has: ids.includes(role.id),
    editable: canGiveRole(detail, myId, role),
  }))

export const mayGiveRoles = (detail: MaybeDetail, myId: MaybeId): boolean =>
  (detail?.roles ?? []).some((role) => canGiveRole(detail, myId, role))

export function memberIsAdmin(detail: MaybeDetail, member: Pick<ServerMember, 'userId' | 'roles'>): boolean {
  if (!detail) return false
  if (isOwner(detail, member.userId)) return true
  return detail.roles.some(
    ({ id, permissions }) => member.roles.includes(id) && (permissions & P.ADMINISTRATOR) !== 0,
  )
}

export interface ModActions {
  voiceMute: boolean
  voiceDeafen: boolean
  timeout: boolean
}

/** No rank protects from the locks on voice, but nobody silences the owner. */
export function modActionsFor(
  detail: MaybeDetail,
  myId: MaybeId,
  member: Pick<ServerMember, 'userId'> & Partial<Pick<ServerMember, 'roles' | 'isBot'>>,
): ModActions {
  if (!detail || !myId) return { voiceMute: false, voiceDeafen: false, timeout: false }
  const isProtected = isOwner(detail, member.userId) && myId !== member.userId
  const known = { userId: member.userId, roles: member.roles ?? [] }
  return {
    voiceMute: !isProtected && can(detail, P.MUTE_MEMBERS),
    voiceDeafen: !isProtected && can(detail, P.DEAFEN_MEMBERS),
    timeout:
      !member.isBot &&
      can(detail, P.MODERATE_MEMBERS) &&
      outranksMember(detail, myId, known) &&
      !memberIsAdmin(detail, known),
  }
}

export interface VoiceLock {
  mute: boolean
  deaf: boolean
}

/** What a moderator has closed; members and people in voice tell it in fields of their own. */
export function voiceLockOf(
  one: Partial<Pick<ServerMember, 'voiceMuted' | 'voiceDeafened'> & Pick<VoicePerson, 'sm' | 'sd'>>,
): VoiceLock {
  return { mute: Boolean(one.sm || one.voiceMuted), deaf: Boolean(one.sd || one.voiceDeafened) }
}
