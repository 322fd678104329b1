import type { NoticeTouch } from './noticeTypes'

let waiting: NoticeTouch | null = null
let listener: (() => void) | null = null

/** What a touched notice asks the app for. */
export function askLaunch(touch: NoticeTouch): void {
  waiting = touch
  listener?.()
}

/** Gives it once. */
export function takeLaunchAction(): NoticeTouch | null {
  const taken = waiting
  waiting = null
  return taken
}

export function onLaunch(next: () => void): void {
  listener = next
}
