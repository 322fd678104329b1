import { api } from '@/core/api'
import { sessionGuard } from '@/core/sessionGuard'
import type { MuteEntry } from './alertRules'
import { onMuteChanged } from './channelServers'
import { useChannels } from './channelsStore'
import { useChat } from './chatStore'

/** Takes back any mute of the muted list. What the service answers is what holds. */
export async function unmute({ kind, id, serverId }: MuteEntry): Promise<void> {
  if (kind === 'conv') return useChat.getState().muteConversation(id, 0)
  if (kind === 'server') return useChannels.getState().muteServer(id, 0)
  if (!serverId) return
  const isSame = sessionGuard()
  const { mutedUntil } = await api.muteChannel(serverId, id, { muted: false })
  if (isSame()) onMuteChanged({ kind, id, serverId, mutedUntil })
}
