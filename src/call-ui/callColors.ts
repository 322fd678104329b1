/** What the call's own states look like, beside the theme. */
export const callColors = {
  /** Ringing, or on its way into the call. */
  waiting: '#e5c04b',
  /** Lost the line, or lost the phone's sound. */
  troubled: '#f08c3a',
  ringTop: '#0b1a1f',
  stage: '#14161c',
  /** A muted microphone, sound that is off, the way out. */
  dangerInk: '#d96366',
  activeFill: '#263e3d',
  dangerFill: '#3a2a32',
  endFill: '#372932',
} as const
