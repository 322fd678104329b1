import { create } from 'zustand'
import { without } from '@/core/keepSame'
import type { CallScope } from '@/core/protocol'

export interface FrameSize {
  w: number
  h: number
  /** A shared screen. */
  screen: boolean
}

/** A LiveKit stream's address stands behind this mark; every other frame is a JPEG as a data URL. */
export const LK_MARK = 'lk:'
const SHAPE_SLACK = 0.02

/** The pictures of others in the current call, by user id. */
export const useVideoFrames = create(() => ({
  frames: {} as Record<number, string>,
  sizes: {} as Record<number, FrameSize>,
  /** The own camera, when it goes by LiveKit. */
  selfStream: null as { url: string; mirror: boolean } | null,
  /** Who shares a screen by LiveKit. */
  lkSharers: [] as number[],
  /** The call that `watched` belongs to. */
  watchKey: null as string | null,
  /** Whose shared screen the user watches. */
  watched: [] as number[],
}))

const { getState: state, setState: set } = useVideoFrames

/** Changes only when somebody's picture comes or goes. */
export const sendersKey = (frames: Record<number, string>): string => Object.keys(frames).sort().join(',')

export const anyScreenShare = (sizes: Record<number, FrameSize>): boolean =>
  Object.values(sizes).some(({ screen }) => screen)

export const keepPinned = (userId: number | null, frames: Record<number, string>): number | null =>
  userId !== null && frames[userId] ? userId : null

export const streamWatchKey = (scope: CallScope, callId: number): string => `${scope}:${callId}`

export const isStreamWatched = (userId: number | null): boolean =>
  userId !== null && state().watched.includes(userId)

export function watchedFor(key: string | null): number[] {
  const { watchKey, watched } = state()
  return key !== null && key === watchKey ? watched : []
}

/** false when it was so already. */
export function markStreamWatched(key: string, userId: number, on: boolean): boolean {
  const watched = watchedFor(key)
  if (watched.includes(userId) === on && state().watchKey === key) return false
  const others = watched.filter((id) => id !== userId)
  set({ watchKey: key, watched: on ? [...others, userId] : others })
  return true
}

const isSameSize = (a: FrameSize | undefined, b: FrameSize): boolean =>
  a?.w === b.w && a.h === b.h && a.screen === b.screen

/** The sizes are replaced only when one differs: the layout hangs on them, and frames come many times a second. */
export function setPicture(userId: number, picture: string, size: FrameSize | null): void {
  const { frames, sizes } = state()
  const isNewSize = size !== null && !isSameSize(sizes[userId], size)
  if (frames[userId] === picture && !isNewSize) return
  set({
    frames: { ...frames, [userId]: picture },
    ...(isNewSize && { sizes: { ...sizes, [userId]: size } }),
  })
}

export function dropSenders(userIds: readonly number[]): void {
  const { frames, sizes } = state()
  if (!userIds.some((id) => id in frames || id in sizes)) return
  set({ frames: without(frames, userIds), sizes: without(sizes, userIds) })
}

/** Of a call that is over. */
export function dropPictures(): void {
  const { frames, sizes, selfStream } = state()
  if (selfStream || Object.keys(frames).length || Object.keys(sizes).length)
    set({ frames: {}, sizes: {}, selfStream: null })
}

export const setLkPicture = (userId: number, url: string, size: FrameSize | null): void =>
  setPicture(userId, LK_MARK + url, size)

export function dropLkPicture(userId: number): void {
  if (state().frames[userId]?.startsWith(LK_MARK) ?? true) dropSenders([userId])
}

/** A shared screen may change its shape on the way. */
export function noteLkFrameSize(userId: number, w: number, h: number): void {
  const { frames, sizes } = state()
  const size = sizes[userId]
  if (!(w > 0 && h > 0) || !size?.screen || !frames[userId]?.startsWith(LK_MARK)) return
  const aspect = size.w / size.h
  if (Math.abs(w / h - aspect) > SHAPE_SLACK * aspect)
    set({ sizes: { ...sizes, [userId]: { w, h, screen: true } } })
}

export function setLkSharers(userIds: readonly number[]): void {
  const lkSharers = [...new Set(userIds)].sort((a, b) => a - b)
  if (lkSharers.join() !== state().lkSharers.join()) set({ lkSharers })
}

export function setSelfStream(url: string | null, mirror = false): void {
  const { selfStream } = state()
  if (url === (selfStream?.url ?? null) && (url === null || mirror === selfStream?.mirror)) return
  set({ selfStream: url === null ? null : { url, mirror } })
}
