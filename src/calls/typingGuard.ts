import { useEffect, useState } from 'react'
import { monotonicNow } from '@/platform/device/monotonic'
import { softKeyboard } from '@/platform/keyboard/softKeyboard'
import { callSound } from '@/platform/sound/callSound'
import type { Unlisten } from '@/platform/types'

const KEYSTROKE_REPORT_MS = 250

interface TypingGuardInput {
  focus(): void
  blur(): void
  keystroke(): void
  release(): void
}

/** Tells the sound of a running call when its user types, so that the keys don't open the microphone. */
class TypingGuard {
  private inCall = false
  private focused = 0
  /** A focused field counts. It no longer does once its keyboard is hidden. */
  private armed = false
  private keyboardUp = false
  /** What was last told in this call. */
  private reported: boolean | null = null
  private lastKeystrokeAt = -Infinity
  private unwatch: Unlisten | null = null

  get active(): boolean {
    return this.inCall && (this.keyboardUp || (this.focused > 0 && this.armed))
  }

  callStarted(): void {
    if (this.inCall) return
    this.inCall = true
    this.keyboardUp = softKeyboard.isShown()
    this.unwatch = softKeyboard.listen((height) => this.setKeyboard(height > 0))
    if (!this.keyboardUp) this.armed = false
    this.reported = null
    this.report()
  }

  callEnded(): void {
    if (!this.inCall) return
    this.inCall = false
    this.unwatch?.()
    this.unwatch = null
    this.keyboardUp = false
    this.report()
    this.reported = null
  }

  /** For one text field. */
  input(): TypingGuardInput {
    let hasFocus = false
    const blur = () => {
      if (!hasFocus) return
      hasFocus = false
      this.focused -= 1
      this.report()
    }
    return {
      focus: () => {
        if (hasFocus) return
        hasFocus = true
        this.focused += 1
        this.armed = true
        this.report()
      },
      blur,
      keystroke: () => this.keystroke(),
      release: blur,
    }
  }

  private keystroke(): void {
    const now = monotonicNow()
    if (!this.inCall || now - this.lastKeystrokeAt < KEYSTROKE_REPORT_MS) return
    this.lastKeystrokeAt = now
    callSound.noteKeystroke()
  }

  private setKeyboard(up: boolean): void {
    this.keyboardUp = up
    if (!up) this.armed = false
    this.report()
  }

  private report(): void {
    const { active } = this
    if ((!this.inCall && this.reported === null) || active === this.reported) return
    this.reported = active
    callSound.setTypingGuard(active)
  }
}

export const typingGuard = new TypingGuard()

/** Tells a running call that its user types in this field. */
export function useTypingGuardInput(): TypingGuardInput {
  const [input] = useState(() => typingGuard.input())
  useEffect(() => input.release, [input])
  return input
}
