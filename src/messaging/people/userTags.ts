import { create } from 'zustand'
import { api } from '@/core/service/api'
import { getSocket, registerSocketHandlers } from '@/core/service/socket'
import { followSession } from '@/core/session/followSession'
import { newsOver } from '@/messaging/newsOver'
import { applyBadgeChange, badgesFromList, tagsOf, type BadgeDef, type BadgeState } from './userTagRules'

const NO_BADGES: BadgeState = { holders: {}, defs: [] }

export const useBadges = create<BadgeState>()(() => NO_BADGES)

const news = newsOver<BadgeState>()

async function load(): Promise<void> {
  if (!getSocket()?.connected) return
  const badges = await news.upToDate(api.badges().then(badgesFromList)).catch(() => null)
  if (badges) useBadges.setState(badges)
}

export function useTags(userId: number | null | undefined): readonly BadgeDef[] {
  return useBadges((state) => tagsOf(state, userId))
}

registerSocketHandlers({
  connect: load,
  'badges:changed': (change) => useBadges.setState(news.noted((state) => applyBadgeChange(state, change))),
  'badges:defs': (badges) => useBadges.setState(news.noted(() => badgesFromList(badges))),
})
followSession({ begin: load, end: () => useBadges.setState(NO_BADGES) })
