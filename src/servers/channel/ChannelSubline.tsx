import { useShallow } from 'zustand/react/shallow'
import { StatusLine } from '@/chat/screen/StatusLine'
import { isolate, writtenDir } from '@/i18n/direction'
import { t, tp } from '@/i18n/text'
import { useChannels } from '@/messaging/channels/channelsStore'
import { colors } from '@/ui/theme'

interface ChannelSublineProps {
  channelId: number
  description: string
}

/** Under a channel's name: who types, else what the channel is for. */
export function ChannelSubline({ channelId, description }: ChannelSublineProps) {
  // Their names stand in the order of their ids.
  const typists = useChannels(useShallow(({ typing }) => Object.values(typing[channelId] ?? {})))
  if (typists.length === 0) {
    return <StatusLine kind="description" text={description} dir={writtenDir(description)} />
  }
  const names = typists.map(isolate).join(t('channel.typingJoin'))
  return (
    <StatusLine kind="typing" text={tp('channel.typing', typists.length, { names })} color={colors.accent} />
  )
}
