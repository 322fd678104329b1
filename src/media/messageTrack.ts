import { useShallow } from 'zustand/react/shallow'
import { absoluteUrl } from '@/core/service/serviceAddress'
import type { Message } from '@/messaging/messages/records'
import { usePlayer } from './playerStore'
import { originOf, trackKey } from './trackRules'

interface MessageTrack {
  /** The player has this message, playing or paused. */
  current: boolean
  playing: boolean
  /** In seconds. */
  position: number
  duration: number
  rate: number
}

/** One record for all other messages: the player's ticks draw none of them again. */
const AT_REST: MessageTrack = { current: false, playing: false, position: 0, duration: 0, rate: 1 }

export const audioUrlOf = (message: Message): string => absoluteUrl(message.fileUrl) ?? ''

export function useMessageTrack(message: Message): MessageTrack {
  const key = trackKey(originOf(message), message.id)
  return usePlayer(
    useShallow(({ track, playing, position, duration, rate }) =>
      track?.key === key ? { current: true, playing, position, duration, rate } : AT_REST,
    ),
  )
}
