import { create } from 'zustand'
import { foreground } from '@/platform/foreground'
import { useCall } from './callStore'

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
  /** Whose shared screen the user watches. */
  watched: [] as number[],
}))

/** Changes only when somebody's picture comes or goes. */
export const sendersKey = (frames: Record<number, string>): string => Object.keys(frames).sort().join(',')

export const anyScreenShare = (sizes: Record<number, FrameSize>): boolean =>
  Object.values(sizes).some(({ screen }) => screen)

export const keepPinned = (userId: number | null, frames: Record<number, string>): number | null =>
  userId !== null && frames[userId] ? userId : null

let surfaces = 0

export const videoShownNow = (): boolean => surfaces > 0 && foreground.isActive()

/** Counts a place where call video can be seen, until it is released. */
export function showCallVideo(): () => void {
  let isShown = true
  surfaces += 1
  return () => {
    if (isShown) surfaces -= 1
    isShown = false
  }
}

export function watchStream(userId: number, on = true): void {
  const { watched } = useVideoFrames.getState()
  if (!useCall.getState().call || watched.includes(userId) === on) return
  useVideoFrames.setState({ watched: on ? [...watched, userId] : watched.filter((id) => id !== userId) })
}

/** A shared screen may change its shape on the way. */
export function noteLkFrameSize(userId: number, w: number, h: number): void {
  const { frames, sizes } = useVideoFrames.getState()
  const size = sizes[userId]
  if (!(w > 0 && h > 0) || !size?.screen || !frames[userId]?.startsWith(LK_MARK)) return
  const aspect = size.w / size.h
  if (Math.abs(w / h - aspect) > SHAPE_SLACK * aspect)
    useVideoFrames.setState({ sizes: { ...sizes, [userId]: { w, h, screen: true } } })
}
