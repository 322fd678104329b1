import { useShallow } from 'zustand/react/shallow'
import type { Channel, ServerRole } from '@/core/protocol'
import { knownServer } from '@/messaging/channels/channelsState'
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

/** null for what is no channel of the server, undefined until the server is known. */
export function useChannelFacts(serverId: number, channelId: number): ChannelFacts | null | undefined {
  return useChannels(
    useShallow((state) => {
      const detail = knownServer(state, serverId)
      if (!detail) return undefined
      const channel = detail.channels.find(({ id }) => id === channelId)
      if (!channel) return null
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
    }),
  )
}

const NO_ROLES: readonly number[] = []
