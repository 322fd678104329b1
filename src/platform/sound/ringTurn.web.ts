import { windowWork } from '@/platform/storage/windowWork.web'

/** So long the other windows may not know yet that the call was answered or declined in this one. */
const NEWS_MS = 3000

interface Turn {
  isOurs: boolean
  begin: () => void
  end: () => void
}

let turn: Turn | null = null
let ending: ReturnType<typeof setTimeout> | undefined

function askForTurn(): Turn {
  const asked: Turn = { isOurs: false, begin: () => {}, end: () => {} }
  const over = new Promise<void>((resolve) => (asked.end = resolve))
  windowWork.inTurn('tavik.ring', () => {
    asked.isOurs = true
    if (asked === turn) asked.begin()
    return over
  })
  return asked
}

/**
 * All windows show a ring, but one of them sounds: until the ring is over there, even while it is silent for the
 * question about the microphone. When the window closes, the next one begins.
 */
export function ringInTurn(begin: () => void): void {
  clearTimeout(ending)
  turn ??= askForTurn()
  turn.begin = begin
  if (turn.isOurs) begin()
}

export function endRingTurn(): void {
  clearTimeout(ending)
  ending = setTimeout(() => {
    turn?.end()
    turn = null
  }, NEWS_MS)
}
