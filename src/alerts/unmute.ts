import { useChannels } from '@/messaging/channels/channelsStore'
import { useChat } from '@/messaging/chats/chatStore'
import type { MuteEntry } from './mutedListRules'

/** Takes back any mute of the muted list. What the service answers is what holds. */
export async function unmute({ kind, id, serverId }: MuteEntry): Promise<void> {
  if (kind === 'conv') return useChat.getState().muteConversation(id, 0)
  if (kind === 'server') return useChannels.getState().muteServer(id, 0)
  if (serverId) await useChannels.getState().unmuteChannel(serverId, id)
}
