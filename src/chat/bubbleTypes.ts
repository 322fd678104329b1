import type { ReactElement } from 'react'
import type { CallPair } from '@/chat/texts/callLines'
import type { MediaItem } from '@/media/openMediaFrom'
import type { Message } from '@/messaging/messages/records'

export interface Point {
  x: number
  y: number
}

/** In window coordinates. */
export interface Box extends Point {
  width: number
  height: number
}

/** A bubble's box, and how to find it again: the list moves under what is drawn over it. */
export interface BubblePlace extends Box {
  now: () => Promise<Box | null>
}

/** What a bubble's long press hands on to the actions menu. */
export interface LongPressInfo extends Point {
  /** Null when the bubble cannot be measured. */
  rect: BubblePlace | null
  /** A copy of the bubble to lift over the dimmed screen; there whenever `rect` is. */
  clone: ReactElement | null
}

/**
 * A row draws again when any of these changes, so the screen keeps callbacks and records the same as long as
 * it can. A callback left out switches its feature off.
 */
export interface MessageBubbleProps {
  message: Message
  isOwn?: boolean
  isGroup?: boolean
  /** First of a sender's run. */
  showAvatar?: boolean
  myId?: number | null
  replied?: Message | null
  /** The tiles of an album; drawn as a grid when there is more than one. */
  album?: Message[]
  callPair?: CallPair
  /** System rows greet new members: channels. */
  welcomeLines?: boolean
  /** A media message shows its content below the picture: channels. */
  contentIsCaption?: boolean
  /** The chat of the service itself, whose notices are worded here. */
  service?: boolean
  mentioned?: boolean
  /** When the row was jumped to, epoch ms; 0 for never. */
  highlight?: number
  selecting?: boolean
  selected?: boolean
  onLongPress?: (message: Message, info: LongPressInfo) => void
  onReply?: (message: Message) => void
  onQuickReact?: (message: Message, at: Point, rect: BubblePlace | null) => void
  onToggleReaction?: (message: Message, emoji: string) => void
  onRetry?: (message: Message) => void
  onDiscard?: (message: Message) => void
  onJumpTo?: (messageId: number) => void
  onOpenMedia?: (item: MediaItem) => void
  onOpenSender?: (message: Message) => void
  onToggleSelect?: (message: Message) => void
}
