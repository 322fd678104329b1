import type { ChannelVoiceState } from '@/core/protocol'
import { readId } from '@/core/unknownValues'
import type { EventPayload } from '@/messaging/eventPayload'
import { keepSame } from '@/messaging/messages/keepSame'
import { channelsData } from './channelsData'
import { readVoiceParticipant } from './serverRecords'

function takeVoices(states: ChannelVoiceState[]): void {
  const { voice } = channelsData.getState()
  const told = states
    .filter((state) => readId(state?.channelId))
    .map(({ channelId, participants }) => {
      const people = Array.isArray(participants) ? participants : []
      return [channelId, people.flatMap((person) => readVoiceParticipant(person) ?? [])] as const
    })
  const next = keepSame(voice, { ...voice, ...Object.fromEntries(told) })
  if (next !== voice) channelsData.setState({ voice: next })
}

export const onVoiceState = (state: ChannelVoiceState): void => takeVoices([state])

export const onServerVoices = ({ states }: EventPayload<'channel:voice:serverState'>): void =>
  takeVoices(states)
