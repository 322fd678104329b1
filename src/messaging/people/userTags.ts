import { create } from 'zustand'
import { api } from '@/core/service/api'
import { getSocket, registerSocketHandlers } from '@/core/service/socket'
import { followSession } from '@/core/session/followSession'
import { applyBadgeChange, badgesFromList, tagsOf, type BadgeDef, type BadgeState } from './userTagRules'

const NO_BADGES: BadgeState = { holders: {}, defs: [] }

export const useBadges = create<BadgeState>()(() => NO_BADGES)

async function load(): Promise<void> {
  if (!getSocket()?.connected) return
  const reply = await api.badges().catch(() => null)
  if (reply) useBadges.setState(badgesFromList(reply))
}

export function useTags(userId: number | null | undefined): readonly BadgeDef[] {
  return useBadges((state) => tagsOf(state, userId))
}

registerSocketHandlers({
  connect: load,
  'badges:changed': (change) => useBadges.setState((state) => applyBadgeChange(state, change)),
  'badges:defs': (badges) => useBadges.setState(badgesFromList(badges)),
})
followSession({ begin: load, end: () => useBadges.setState(NO_BADGES) })
