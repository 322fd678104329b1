import { ALL_PERMISSIONS, P, type ServerRole } from '@/core/protocol'
import type { Clock } from '../base/clock'
import type { Community, Room } from '../base/world'

/** What a member may do in the whole server. */
export function serverRights(clock: Clock, community: Community, userId: number): number {
  const seat = community.members.get(userId)
  if (!seat) return 0
  if (community.ownerId === userId) return ALL_PERMISSIONS
  const bits = rolesOf(community, userId).reduce((sum, role) => sum | role.permissions, 0)
  if (bits & P.ADMINISTRATOR) return ALL_PERMISSIONS
  return clock.running(seat.timeoutUntil) === null ? bits : bits & P.VIEW_CHANNELS
}

/** What a member may do in one channel; 0 when they may not even see it. */
export function roomRights(clock: Clock, community: Community, room: Room, userId: number): number {
  let bits = serverRights(clock, community, userId)
  if (bits & P.ADMINISTRATOR) return bits
  const roles = rolesOf(community, userId)
  const overrides = (isDefault: boolean) =>
    room.overrides.filter(({ roleId }) =>
      roles.some((role) => role.id === roleId && role.isDefault === isDefault),
    )
  // What everybody loses here, a role may give back.
  for (const group of [overrides(true), overrides(false)]) {
    for (const { deny } of group) bits &= ~deny
    for (const { allow } of group) bits |= allow
  }
  if (clock.running(community.members.get(userId)?.timeoutUntil ?? null) !== null) bits &= P.VIEW_CHANNELS
  return bits & P.VIEW_CHANNELS ? bits : 0
}

export function holds(bits: number, wanted: number): boolean {
  return (bits & wanted) === wanted
}

/** The roles a member has, the one of everybody included. */
export function rolesOf(community: Community, userId: number): ServerRole[] {
  const own = community.members.get(userId)?.roles ?? []
  return community.roles.filter((role) => role.isDefault || own.includes(role.id))
}

export function topPosition(community: Community, userId: number): number {
  if (community.ownerId === userId) return Infinity
  return Math.max(0, ...rolesOf(community, userId).map((role) => role.position))
}

export function isServerAdmin(community: Community, userId: number): boolean {
  if (community.ownerId === userId) return true
  return rolesOf(community, userId).some((role) => role.permissions & P.ADMINISTRATOR)
}

/** Everybody who sees a channel. */
export function viewersOf(clock: Clock, community: Community, room: Room): number[] {
  return [...community.members.keys()].filter((userId) => roomRights(clock, community, room, userId) !== 0)
}
