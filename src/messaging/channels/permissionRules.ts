import {
  ALL_PERMISSIONS as ALL,
  DEFAULT_PERMISSIONS,
  P,
  type Channel,
  type ChannelType,
  type Server,
  type ServerDetail,
  type ServerMember,
  type ServerRole,
} from '@/core/protocol'
import { t } from '@/i18n/text'
import { isTimedOut, timeoutWhen } from './timeoutRules'

export { P, ALL }

/** An opened server, or its row in the list, which has no bits of its own. */
type ServerRights = Pick<Server, 'myRole' | 'ownerId'> &
  Partial<Pick<ServerDetail, 'myPermissions' | 'myRoleIds' | 'roles' | 'timeoutUntil'>>
type MaybeServer = ServerRights | null | undefined
type ChannelRights = Pick<Channel, 'type' | 'myPermissions'>

export interface ComposerRights {
  canSend: boolean
  canAttach: boolean
  /** What stands in place of the composer; null when the user may write. */
  lockedText: string | null
}

const holds = (held: number, asked: number) => (held & asked) === asked

const effective = (bits: number) => (holds(bits, P.ADMINISTRATOR) ? ALL : bits)

export function myPerms(server: MaybeServer): number {
  if (!server) return 0
  if (typeof server.myPermissions === 'number') return effective(server.myPermissions)
  return server.myRole === 'owner' || server.myRole === 'admin' ? ALL : DEFAULT_PERMISSIONS
}

export function can(server: MaybeServer, bits: number): boolean {
  return holds(myPerms(server), bits)
}

/** The channel's own bits replace those of the server entirely. */
export function canIn(server: MaybeServer, channel: ChannelRights | null | undefined, bits: number): boolean {
  const own = channel?.myPermissions
  return holds(typeof own === 'number' ? effective(own) : myPerms(server), bits)
}

export function composerRights(
  server: MaybeServer,
  channelOrType: ChannelRights | ChannelType,
): ComposerRights {
  const channel = typeof channelOrType === 'string' ? { type: channelOrType } : channelOrType
  const isAnnounce = channel.type === 'announce'
  const mayPost = canIn(server, channel, P.SEND_MESSAGES)
  const canSend = mayPost && (!isAnnounce || canIn(server, channel, P.MANAGE_MESSAGES))
  if (canSend) return { canSend, canAttach: canIn(server, channel, P.ATTACH_FILES), lockedText: null }

  const lockedText = isTimedOut(server)
    ? t('mod.timeoutBar', { time: timeoutWhen(server?.timeoutUntil) })
    : t(isAnnounce && mayPost ? 'channel.announceLocked' : 'channel.noSendPerm')
  return { canSend, canAttach: false, lockedText }
}

export function topOf(
  roles: readonly Pick<ServerRole, 'id' | 'position'>[] | null | undefined,
  ids: readonly number[] | null | undefined,
): number {
  const held = (roles ?? []).filter((role) => ids?.includes(role.id))
  return held.reduce((top, role) => Math.max(top, role.position || 0), 0)
}

export function outranksMember(
  server: MaybeServer,
  myId: number | null | undefined,
  member: Pick<ServerMember, 'userId' | 'roles'>,
): boolean {
  if (!server || !myId || member.userId === myId || member.userId === server.ownerId) return false
  if (server.ownerId === myId) return true
  return topOf(server.roles, server.myRoleIds) > topOf(server.roles, member.roles)
}
