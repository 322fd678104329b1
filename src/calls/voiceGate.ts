/** How the microphone tells speech from silence. */
export const VAD = {
  /** From this level on, sound counts as speech; full scale is 0 dB. */
  defaultDb: -45,
  /** The gate closes this far below the level at which it opened. */
  hystDb: 6,
  /** So long it stays open after the voice has fallen. */
  hangoverMs: 450,
} as const

/** `rms`: a linear level, 1 at full scale. */
export const rmsToDb = (rms: unknown): number =>
  20 * Math.log10((typeof rms === 'number' && Number.isFinite(rms) ? rms : 0) + 1e-9)
