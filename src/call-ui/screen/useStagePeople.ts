import { useMemo, useState } from 'react'
import type { Call } from '@/calls/callState'
import { useCall } from '@/calls/callStore'
import { sendersKey, useVideoFrames } from '@/calls/video/videoFrames'
import { useNameMaps } from '@/core/displayNames'
import { keepSame } from '@/core/keepSame'
import { pickName } from '@/core/nameRules'
import { useChat } from '@/messaging/chats/chatStore'
import type { CallPerson } from '../stage/stageTypes'
import { useCallPeople } from './useCallPeople'

/** The same records for as long as they say the same: each new one is drawn, and lays the stage out anew. */
function useKept<Value>(value: Value): Value {
  const [held, setHeld] = useState(value)
  const kept = keepSame(held, value)
  if (kept !== held) setHeld(kept)
  return kept
}

/** Everybody in the call, by the names that the user knows them by. */
export function useStagePeople(call: Call) {
  const myId = useChat(({ user }) => user?.id ?? 0)
  const inCall = useCallPeople(call)
  const camOn = useCall((state) => state.camOn)
  const camAspect = useCall((state) => state.camAspect)
  const senders = useVideoFrames(({ frames }) => sendersKey(frames))
  const sizes = useVideoFrames((state) => state.sizes)
  const names = useNameMaps()

  const named = useMemo(
    () =>
      inCall.map((person) => {
        const name = person.userId === myId ? person.name : pickName(person.userId, person.name, names)
        return name === person.name ? person : { ...person, name }
      }),
    [inCall, names, myId],
  )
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
