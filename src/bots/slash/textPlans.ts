import { pause } from '@/core/pause'
import { loadChannelCommands, loadServerBots, useBots } from '../botsStore'
import { planSend, type SendPlan } from './sendPlanRules'
import { readSlash } from './slashRules'

/** How long a text waits for the lists of commands. */
const LISTS_MS = 4000

interface Place {
  serverId: number
  channelId: number
}

const isNoCommand = ({ kind }: SendPlan): boolean => kind === 'message' || kind === 'absent'

/** What a text would do if it was sent now. `chosen`: the app whose command was picked. */
export function planText({ serverId, channelId }: Place, text: string, chosen: number | null): SendPlan {
  const { serverBots, channelApps } = useBots.getState()
  const music = serverBots[serverId]
  const offers = { music: music ?? [], apps: channelApps[channelId] ?? [], known: music !== undefined }
  const plan = planSend(text, { ...offers, chosen })
  // Another command may have been typed since the app was picked.
  return isNoCommand(plan) ? planSend(text, { ...offers, chosen: null }) : plan
}

/** A list that has not come yet may hold a command of this name. */
export function isUndecided({ serverId, channelId }: Place, text: string, plan: SendPlan): boolean {
  const { serverBots, channelApps } = useBots.getState()
  const isKnown = serverBots[serverId] && channelApps[channelId]
  return !isKnown && isNoCommand(plan) && Boolean(readSlash(text.trim())?.name)
}

/** Settles when the lists have come, and also when they do not come. */
export async function untilDecided({ serverId, channelId }: Place): Promise<void> {
  const lists = [loadServerBots(serverId), loadChannelCommands(channelId, serverId)]
  await Promise.race([Promise.all(lists), pause(LISTS_MS)])
}
