import type { TextKey } from './text'

export const TIMEOUT_CHOICES = [
  { seconds: 60, key: 'mod.for60s' },
  { seconds: 300, key: 'mod.for5m' },
  { seconds: 600, key: 'mod.for10m' },
  { seconds: 3600, key: 'mod.for1h' },
  { seconds: 86_400, key: 'mod.for1d' },
  { seconds: 604_800, key: 'mod.for1w' },
] as const satisfies { seconds: number; key: TextKey }[]

/** Tells the moderator what a change of someone's voice has done. */
export const voiceDoneKey = (what: 'mute' | 'deafen', on: boolean) => {
  if (what === 'mute') return on ? 'mod.mutedDone' : 'mod.unmutedDone'
  return on ? 'mod.deafenedDone' : 'mod.undeafenedDone'
}
