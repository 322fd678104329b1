import { useMemo } from 'react'
import { withRingingPeer } from '@/calls/callRules'
import type { Call, CallState } from '@/calls/callState'
import { useCall } from '@/calls/callStore'
import { keepSame } from '@/core/keepSame'
import type { CallParticipant, User, VoicePerson } from '@/core/protocol'
import { useChannels } from '@/messaging/channels/channelsStore'
import { useChat } from '@/messaging/chats/chatStore'

type Person = Pick<CallParticipant, 'userId' | 'name' | 'username' | 'avatar'> & { muted?: boolean }

/** Somebody of whom the service has told nothing in this call yet. */
const newcomer = ({ userId, name, username, avatar, muted = false }: Person): CallParticipant => ({
  userId,
  name,
  username,
  avatar,
  state: 'connecting',
  ping: null,
  muted,
  deafened: false,
  sh: false,
})

type Account = Pick<User, 'id' | 'displayName' | 'username' | 'avatar'>

const personOf = ({ id, displayName, username, avatar }: Account, name = ''): Person => ({
  userId: id,
  name: displayName || username || name,
  username,
  avatar,
})

/** The other one of a private call stands in it from its first moment to its last. */
function usePeer({ scope, id, isGroup }: Call): CallParticipant | null {
  const ringing = useCall(({ phase }) => phase === 'outgoing')
  const isPrivate = scope === 'conv' && !isGroup
  const chat = useChat(({ conversations }) =>
    isPrivate ? conversations.find((row) => row.id === id) : undefined,
  )
  return useMemo(
    () => (chat?.otherUser ? { ...newcomer(personOf(chat.otherUser, chat.name)), ringing } : null),
    [chat, ringing],
  )
}

let listed: CallParticipant[] = []
let steady: CallParticipant[] = []

/** A ping comes all the time: who shows it reads it, and the stage stays as it is. */
function withoutPings({ participants }: CallState): CallParticipant[] {
  if (participants !== listed) {
    listed = participants
    const people = participants.map((person) => ({ ...person, ping: null }))
    steady = keepSame(steady, people)
  }
  return steady
}

const NOBODY: VoicePerson[] = []

/** Who was in the call before the user; asked for until the service has let the user in. */
function useThoseBefore({ scope, id }: Call, isWanted: boolean): Person[] {
  const inChat = useCall(
    ({ ongoing }) => (isWanted && scope === 'conv' && ongoing[id]?.participants) || NOBODY,
  )
  const inChannel = useChannels(({ voice }) => (isWanted && scope === 'channel' && voice[id]) || NOBODY)
  return scope === 'conv' ? inChat : inChannel
}

/** Everybody in the call; it is full from the start, for whoever came a moment later would push all aside. */
export function useCallPeople(call: Call): CallParticipant[] {
  const user = useChat((state) => state.user)
  const told = useCall(withoutPings)
  const before = useThoseBefore(call, told.length === 0)
  const peer = usePeer(call)
  return useMemo(() => {
    const people = told.length ? told : before.map(newcomer)
    const isIn = !user || people.some(({ userId }) => userId === user.id)
    return withRingingPeer(isIn ? people : [...people, newcomer(personOf(user))], peer)
  }, [told, before, peer, user])
}
