import { pause } from '@/core/pause'
import { loadChannelCommands, loadServerBots, useBots } from '../botsStore'
import { planSend, type SendPlan } from './sendPlanRules'
import { type CommandMatch, readSlash } from './slashRules'

/** How long a text waits for the lists of commands. */
const LISTS_MS = 4000

interface Place {
  serverId: number
  channelId: number
}

/** What a text would do if it was sent now. `picked`: the command whose row was picked for it. */
export function planText(
  { serverId, channelId }: Place,
  text: string,
  picked: CommandMatch | null,
): SendPlan {
  const { serverBots, channelApps } = useBots.getState()
  return planSend(text, { music: serverBots[serverId] ?? [], apps: channelApps[channelId] ?? [], picked })
}

/** A list that has not come yet may hold a command of this name. */
export function isUndecided({ serverId, channelId }: Place, text: string, { kind }: SendPlan): boolean {
  const { serverBots, channelApps } = useBots.getState()
  const isKnown = serverBots[serverId] && channelApps[channelId]
  return !isKnown && (kind === 'message' || kind === 'absent') && Boolean(readSlash(text.trim())?.name)
}

/** Settles when the lists have come, and also when they do not come. */
export async function untilDecided({ serverId, channelId }: Place): Promise<void> {
  const lists = [loadServerBots(serverId), loadChannelCommands(channelId, serverId)]
  await Promise.race([Promise.all(lists), pause(LISTS_MS)])
}
