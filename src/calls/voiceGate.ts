/** `defaultDb`: from this level on, sound counts as speech; full scale is 0 dB. */
export const VAD = { defaultDb: -45 } as const

export interface TypingGuardInput {
  focus(): void
  blur(): void
  keystroke(): void
  release(): void
}

const idle: TypingGuardInput = { focus() {}, blur() {}, keystroke() {}, release() {} }

/** Tells a running call that its user types in this field. */
export function useTypingGuardInput(): TypingGuardInput {
  return idle
}
