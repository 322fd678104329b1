import { api } from '@/core/api'
import type { Mute } from '@/core/protocol'
import { sessionGuard } from '@/core/sessionGuard'
import type { MuteEntry } from './alertRules'
import { patchChannel, patchDetail, patchServer } from './channelRules'
import { useChannels } from './channelsStore'
import { useChat } from './chatStore'
import { mapChanged } from './messageListRules'

export function applyChatMute(conversationId: number, mutedUntil: Mute): void {
  const { conversations } = useChat.getState()
  const next = mapChanged(conversations, (row) =>
    row.id === conversationId && (row.mutedUntil ?? null) !== mutedUntil ? { ...row, mutedUntil } : row,
  )
  if (next !== conversations) useChat.setState({ conversations: next })
}

function applyServerMute(serverId: number, mutedUntil: Mute): void {
  const { servers, details } = useChannels.getState()
  useChannels.setState({
    servers: patchServer(servers, serverId, { mutedUntil }),
    details: patchDetail(details, serverId, { mutedUntil }),
  })
}

function applyChannelMute(serverId: number, channelId: number, mutedUntil: Mute): void {
  const { servers, details } = useChannels.getState()
  const { [channelId]: _, ...others } = servers.find(({ id }) => id === serverId)?.mutedChannels ?? {}
  const mutedChannels = mutedUntil ? { ...others, [channelId]: mutedUntil } : others
  useChannels.setState({
    servers: patchServer(servers, serverId, { mutedChannels }),
    details: patchChannel(details, serverId, channelId, { mutedUntil }),
  })
}

/** Takes back any mute of the muted list. What the service answers is what holds. */
export async function unmute({ kind, id, serverId }: MuteEntry): Promise<void> {
  const isSame = sessionGuard()
  const off = { muted: false } as const
  if (kind === 'conv') {
    const { mutedUntil } = await api.muteChat(id, off)
    if (isSame()) applyChatMute(id, mutedUntil ?? null)
  } else if (kind === 'server') {
    const { mutedUntil } = await api.muteServer(id, off)
    if (isSame()) applyServerMute(id, mutedUntil ?? null)
  } else if (serverId) {
    const { mutedUntil } = await api.muteChannel(serverId, id, off)
    if (isSame()) applyChannelMute(serverId, id, mutedUntil ?? null)
  }
}
