import { type Href, router } from 'expo-router'
import { links } from '@/platform/otherApps/links'
import { isGamesScreenOpen } from './gamesVisits'
import { gamesPathFromLink } from './webPageRules'

/** Games open in the app, all else where the system opens addresses. */
export function openLink(url: string): void {
  const path = gamesPathFromLink(url)
  if (!path) {
    links.open(url).catch(() => {})
    return
  }
  const target: Href = { pathname: '/games', params: { path } }
  if (isGamesScreenOpen()) router.dismissTo(target)
  else router.push(target)
}
