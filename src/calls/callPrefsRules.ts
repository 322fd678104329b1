import { parseJson, readId, recordOrNull } from '@/core/unknownValues'

/** How this device plays others in calls. */
export interface CallPrefs {
  /** In percent, by user id; who is missing plays at 100. */
  volumes: Record<number, number>
  /** Whose soundboard stays silent. */
  sbMuted: Record<number, true>
}

/** In percent. */
export const VOLUME = { min: 0, max: 200, step: 10, normal: 100 } as const

export function clampVolume(value: unknown): number {
  if (typeof value !== 'number' || !Number.isFinite(value)) return VOLUME.normal
  return Math.min(VOLUME.max, Math.max(VOLUME.min, Math.round(value)))
}

/** Only what differs from the normal is kept. */
function entriesOf<Value>(map: unknown, read: (value: unknown) => Value | null): Record<number, Value> {
  const found: Record<number, Value> = {}
  for (const [key, stored] of Object.entries(recordOrNull(map) ?? {})) {
    const value = read(stored)
    if (readId(key) && value !== null) found[readId(key)] = value
  }
  return found
}

export function parsePrefs(text: string | null): CallPrefs {
  const stored = recordOrNull(parseJson(text))
  return {
    volumes: entriesOf(stored?.volumes, (value) => {
      const volume = clampVolume(value)
      return volume === VOLUME.normal ? null : volume
    }),
    sbMuted: entriesOf(stored?.sbMuted, (value) => (value === true ? true : null)),
  }
}
