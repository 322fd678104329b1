import type { VoiceInput } from '@/core/protocol'
import type { TextKey } from '@/i18n/text'
import { type MediaSend, newAlbumId, planChannelSends, planChatSends } from '@/media/files/mediaSendRules'
import type { UploadResult, UploadSource } from '@/media/files/uploads'
import { useChannels } from '@/messaging/channels/channelsStore'
import { useChat } from '@/messaging/chats/chatStore'

/** Where files are sent: a chat or a channel. */
export interface FileTarget {
  place: string
  planMedia: (results: (UploadResult | null)[], caption: string, replyTo: number | null) => MediaSend[]
  planFile: (
    uploaded: UploadResult,
    file: UploadSource,
    replyTo: number | null,
    voice?: VoiceInput,
  ) => MediaSend
  send: (message: MediaSend) => void
  pickFailed: TextKey
}

/** A voice note stays one, whatever kind of file the service takes it for. */
const typeOf = ({ type }: UploadResult, voice: VoiceInput | undefined) =>
  !voice && (type === 'image' || type === 'video') ? type : 'file'

export const chatFiles = (conversationId: number): FileTarget => ({
  place: `chat ${conversationId}`,
  planMedia: (results, caption, replyTo) => planChatSends(results, caption, replyTo, newAlbumId()),
  planFile: (uploaded, file, replyTo, voice) => ({
    content: uploaded.fileName || file.name,
    type: typeOf(uploaded, voice),
    fileUrl: uploaded.url,
    fileName: uploaded.fileName,
    fileSize: uploaded.fileSize,
    replyTo,
    voice,
  }),
  send: (message) => useChat.getState().sendMessage(conversationId, message),
  pickFailed: 'chat.pickFailed',
})

export const channelFiles = (channelId: number): FileTarget => ({
  place: `channel ${channelId}`,
  planMedia: planChannelSends,
  planFile: (uploaded, file, replyTo, voice) => ({
    content: '',
    type: typeOf(uploaded, voice),
    fileUrl: uploaded.url,
    fileName: uploaded.fileName || file.name,
    fileSize: uploaded.fileSize,
    replyTo,
    voice,
  }),
  send: (message) => useChannels.getState().send(channelId, message),
  pickFailed: 'channel.pickFailed',
})

export function targetAt(place: string): FileTarget {
  const [kind, id] = place.split(' ')
  return kind === 'chat' ? chatFiles(Number(id)) : channelFiles(Number(id))
}
