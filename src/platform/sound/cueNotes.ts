/** Notes of the app's short sounds: pitch in Hz and start in ms. */
export const CUES: Record<string, readonly (readonly [pitch: number, start: number])[]> = {
  message: [
    [880, 0],
    [1318.5, 70],
  ],
  poke: [
    [587.3, 0],
    [587.3, 110],
    [880, 220],
  ],
  mute: [
    [523.3, 0],
    [392, 80],
  ],
  unmute: [
    [392, 0],
    [523.3, 80],
  ],
  deafen: [
    [440, 0],
    [293.7, 80],
  ],
  undeafen: [
    [293.7, 0],
    [440, 80],
  ],
}

export const NOTE_S = 0.16
export const CUE_VOLUME = 0.12
