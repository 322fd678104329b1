/** What a call that carries its own pictures must hear of the screens that show them. */
interface PictureTaker {
  /** Somebody's shared screen is watched from now on, or no longer. */
  syncWatched(): void
  /** Call video is seen from now on, or no longer. */
  syncVideo(): void
}

/** The LiveKit engines whose room is there. */
export const liveEngines = new Set<PictureTaker>()

let wanted = true

export const isLkVideoWanted = (): boolean => wanted

export function setLkVideoWanted(shown: boolean): void {
  if (shown === wanted) return
  wanted = shown
  for (const engine of liveEngines) engine.syncVideo()
}

export function syncLkWatched(): void {
  for (const engine of liveEngines) engine.syncWatched()
}
