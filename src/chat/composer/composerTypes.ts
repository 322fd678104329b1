import type { RecordedVoice } from '@/chat/recording/voiceRecording'
import type { GifItem } from '@/core/protocol'
import type { Message } from '@/messaging/messages/records'
import type { TextHook } from '@/ui/fields/textHook'
import type { MentionSource } from './useMentionMembers'

export interface ComposerProps {
  /** The message being answered. */
  replyTo: Message | null
  /** The user's own message being edited; comes before `replyTo`. */
  editing?: Message | null
  /** `chat.placeholder` when left out. */
  placeholder?: string
  onCancelContext: () => void
  /** Takes the text as typed, blanks included. */
  onSend: (text: string) => void
  /** false keeps the edit open. */
  onEdit?: (text: string) => boolean
  onTyping: (on: boolean) => void
  /** Without it there is no button for it. */
  onAttach?: () => void
  /** Without it there is no microphone. Settles once the file is needed no more. */
  onVoice?: (recorded: RecordedVoice) => Promise<void>
  /** Without it there are no GIFs and stickers. */
  onGif?: (item: GifItem) => void
  /** Without it there is no list of people to mention. */
  mention?: MentionSource | null
  /** What the system covers below, in px. */
  bottomInset?: number
  textHook?: TextHook
}
