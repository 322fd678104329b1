import { useCallback, useState } from 'react'
import { useCall } from '@/calls/callStore'
import { keepPinned, useVideoFrames } from '@/calls/video/videoFrames'
import { shownName } from '@/core/displayNames'
import type { Rect } from '../stage/stageTypes'
import type { VideoPin } from '../viewer/CallVideoViewer'

/** Whose sheet is open; it closes when they leave the call. */
export function useMenuPerson() {
  const [userId, setUserId] = useState<number | null>(null)
  const person = useCall(({ participants }) => participants.find((one) => one.userId === userId) ?? null)
  if (userId !== null && !person) setUserId(null)
  const close = useCallback(() => setUserId(null), [])
  return { person, open: setUserId, close }
}

/** Whose video is open in the viewer; it closes when the video ends. */
export function usePinnedVideo() {
  const [pin, setPin] = useState<VideoPin | null>(null)
  const isThere = useVideoFrames(({ frames }) => keepPinned(pin?.id ?? null, frames) !== null)
  if (pin && !isThere) setPin(null)
  const open = useCallback((id: number, rect: Rect, cover: boolean) => {
    const { participants } = useCall.getState()
    const name = shownName(id, participants.find(({ userId }) => userId === id)?.name ?? '')
    setPin({ id, name, rect, cover })
  }, [])
  const close = useCallback(() => setPin(null), [])
  return { pin, open, close }
}
