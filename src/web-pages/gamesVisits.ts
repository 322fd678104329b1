import { isGameRoomPath, normalizeGamesPath } from './webPageRules'

const RESUME_WINDOW_MS = 40_000

let leftRoom: { path: string; at: number; uid: number } | null = null

/** Remembers the game room that the user just left; anything but a room forgets it. */
export function rememberRoom(path: string | null, uid?: number | null, now = Date.now()): void {
  const room = normalizeGamesPath(path)
  leftRoom = room && isGameRoomPath(room) && uid ? { path: room, at: now, uid } : null
}

/** The room to put the user back into, for a short while after leaving it. */
export function roomToResume(uid: number | null | undefined, now = Date.now()): string | null {
  if (!leftRoom || !uid || leftRoom.uid !== uid) return null
  return now - leftRoom.at < RESUME_WINDOW_MS ? leftRoom.path : null
}

let mountedScreens = 0

/** The answer is called when the screen goes. */
export function gamesScreenMounted(): () => void {
  mountedScreens += 1
  return () => {
    mountedScreens = Math.max(0, mountedScreens - 1)
  }
}

export const isGamesScreenOpen = (): boolean => mountedScreens > 0
