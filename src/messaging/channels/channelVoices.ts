import { keepSame } from '@/core/keepSame'
import type { ChannelVoiceState } from '@/core/protocol'
import type { SocketHandlers } from '@/core/service/socket'
import { readId } from '@/core/unknownValues'
import type { ChannelsCore } from './channelsCore'
import { readVoicePerson } from './serverRecords'

/** Who sits in which voice channel. */
export function createVoices({ get, set }: ChannelsCore) {
  function takeVoices(states: ChannelVoiceState[]): void {
    const { voice } = get()
    const told = states
      .filter((state) => readId(state?.channelId))
      .map(({ channelId, participants }) => {
        const people = Array.isArray(participants) ? participants : []
        return [channelId, people.flatMap((person) => readVoicePerson(person) ?? [])] as const
      })
    const next = keepSame(voice, { ...voice, ...Object.fromEntries(told) })
    if (next !== voice) set({ voice: next })
  }

  const handlers: SocketHandlers = {
    'channel:voice:state': (state) => takeVoices([state]),
    'channel:call:participants': (state) => takeVoices([state]),
    'channel:voice:serverState': ({ states }) => takeVoices(states),
  }
  return { handlers }
}
