/** The sound of calls, as it is recorded, sent and played. */
export const SOUND = {
  sampleRate: 48_000,
  channels: 1,
  frameSamples: 960,
  frameMs: 20,
  opusBitrate: 32_000,
  opusFecPercent: 15,
  opusComplexity: 10,
  opusDtx: false,
} as const

/** In microseconds, as browsers count. */
export const FRAME_US = SOUND.frameMs * 1000

/** So many frames may wait for a busy device. If all did, what is said would be heard later and later. */
export const MOST_WAITING = 40
