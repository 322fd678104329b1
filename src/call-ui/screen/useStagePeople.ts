import { useMemo, useState } from 'react'
import { withRingingPeer } from '@/calls/callRules'
import type { Call, CallState } from '@/calls/callState'
import { useCall } from '@/calls/callStore'
import { sendersKey, useVideoFrames } from '@/calls/video/videoFrames'
import { useNameMaps } from '@/core/displayNames'
import { keepSame } from '@/core/keepSame'
import { pickName } from '@/core/nameRules'
import type { CallParticipant, User } from '@/core/protocol'
import { useChat } from '@/messaging/chats/chatStore'
import type { CallPerson } from '../stage/stageTypes'

type Known = Pick<User, 'id' | 'displayName' | 'username' | 'avatar'>

/** Somebody of whom the service has told nothing in this call yet. */
const newcomer = ({ id, displayName, username, avatar }: Known, name = ''): CallParticipant => ({
  userId: id,
  name: displayName || username || name,
  username,
  avatar,
  state: 'connecting',
  ping: null,
  muted: false,
  deafened: false,
  sh: false,
})

/** The one who is being called stands in the call already. */
function useRingingPeer({ scope, id, isGroup }: Call): CallParticipant | null {
  const rings = useCall(({ phase }) => phase === 'outgoing') && scope === 'conv' && !isGroup
  const chat = useChat(({ conversations }) =>
    rings ? conversations.find((row) => row.id === id) : undefined,
  )
  return useMemo(
    () => (chat?.otherUser ? { ...newcomer(chat.otherUser, chat.name), ringing: true } : null),
    [chat],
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

/** The same records for as long as they say the same: each new one is drawn, and lays the stage out anew. */
function useKept<Value>(value: Value): Value {
  const [held, setHeld] = useState(value)
  const kept = keepSame(held, value)
  if (kept !== held) setHeld(kept)
  return kept
}

/** Everybody in the call, by the names that the user knows them by. */
export function useStagePeople(call: Call) {
  const user = useChat((state) => state.user)
  const myId = user?.id ?? 0
  const participants = useCall(withoutPings)
  const camOn = useCall((state) => state.camOn)
  const camAspect = useCall((state) => state.camAspect)
  const senders = useVideoFrames(({ frames }) => sendersKey(frames))
  const sizes = useVideoFrames((state) => state.sizes)
  const peer = useRingingPeer(call)
  const names = useNameMaps()

  const named = useMemo(() => {
    // Alone until the service answers, the one who is called would fill the screen and then give way.
    const inCall = peer && user && !participants.length ? [newcomer(user)] : participants
    return withRingingPeer(inCall, peer).map((person) => {
      const name = person.userId === user?.id ? person.name : pickName(person.userId, person.name, names)
      return name === person.name ? person : { ...person, name }
    })
  }, [participants, peer, names, user])

  const people = useKept(named)

  const places = useMemo(() => {
    const sending = new Set(senders.split(','))
    return people.map(({ userId }): CallPerson => {
      if (userId === myId) return { id: userId, isMe: true, video: camOn, aspect: camAspect }
      const size = sizes[userId]
      const video = sending.has(String(userId))
      return { id: userId, isMe: false, video, aspect: size ? size.w / size.h : 0 }
    })
  }, [people, senders, sizes, myId, camOn, camAspect])

  const sharing = useMemo(
    () => people.filter(({ userId }) => sizes[userId]?.screen).map(({ userId }) => userId),
    [people, sizes],
  )
  return { myId, people, placed: useKept(places), sharers: useKept(sharing) }
}
