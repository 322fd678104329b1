import { useShallow } from 'zustand/react/shallow'
import type { Channel, ServerRole } from '@/core/protocol'
import { type ChannelsState, knownServer } from '@/messaging/channels/channelsState'
import { useChannels } from '@/messaging/channels/channelsStore'
import { canIn, type ComposerRights, composerRights, P } from '@/messaging/channels/permissionRules'

/** What a channel's screen says and asks of its channel; a new message changes none of it. */
export interface ChannelFacts extends ComposerRights {
  id: number
  serverId: number
  name: string
  type: Channel['type']
  description: string
  /** The user may mention everyone. */
  mentionAll: boolean
  canConnect: boolean
  roles: readonly ServerRole[]
  myRoleIds: readonly number[]
}

/** null for what is no channel of the server, undefined until that is known. */
export function channelFacts(
  state: Pick<ChannelsState, 'details' | 'pastDetails'>,
  serverId: number,
  channelId: number,
): ChannelFacts | null | undefined {
  const detail = knownServer(state, serverId)
  const channel = detail?.channels.find(({ id }) => id === channelId)
  // It may have been made since the server was last seen.
  if (!detail || !channel) return serverId in state.details ? null : undefined
  return {
    id: channelId,
    serverId,
    name: channel.name,
    type: channel.type,
    description: channel.description ?? '',
    ...composerRights(detail, channel),
    mentionAll: canIn(detail, channel, P.MENTION_EVERYONE),
    canConnect: canIn(detail, channel, P.CONNECT),
    roles: detail.roles,
    myRoleIds: detail.myRoleIds ?? NO_ROLES,
  }
}

export const useChannelFacts = (serverId: number, channelId: number) =>
  useChannels(useShallow((state) => channelFacts(state, serverId, channelId)))

const NO_ROLES: readonly number[] = []
