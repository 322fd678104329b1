import { endIfSilent } from '@/core/service/socket'
import type { Call } from './callState'

type Place = Pick<Call, 'scope' | 'id'>

interface Left extends Pick<Call, 'scope' | 'id' | 'isGroup'> {
  /** Epoch ms. */
  at: number
  isDeclined: boolean
  /** The service has told that the user is in it; before that, what it tells is of the time before. */
  isKnown: boolean
  /** Enters the next call there. */
  enter?: () => void
  /** Runs while a word of the service may still come. */
  timer?: ReturnType<typeof setTimeout>
}

/** A service that has said nothing by then will say nothing more. */
const WAIT_MS = 5000
/** Later the user may have joined by another device, and the service gives this one up by itself. */
const REPEAT_MS = 20_000

const keyOf = ({ scope, id }: Place) => `${scope}:${id}`
const isRecent = ({ at }: Left) => Date.now() < at + WAIT_MS

/**
 * The calls that the user has left or declined on this device, until the service says that they are over. Its word
 * names the chat or channel, not the call. In a chat the next call begins only then, and so takes no word for its own
 * that is of the last one; in a channel one word alone can be mistaken, that the user has left.
 */
export class LeftCalls {
  private readonly calls = new Map<string, Left>()

  add(
    { scope, id, isGroup }: Pick<Call, 'scope' | 'id' | 'isGroup'>,
    how: Pick<Left, 'isDeclined' | 'isKnown'>,
  ): void {
    const left: Left = { scope, id, isGroup, at: Date.now(), ...how }
    clearTimeout(this.calls.get(keyOf(left))?.timer)
    this.calls.set(keyOf(left), left)
    this.awaitWord(left)
  }

  /** The next call there waits for the end of the last one. */
  isAwaited(place: Place): boolean {
    return this.calls.get(keyOf(place))?.enter !== undefined
  }

  /** Enters a call there: at once, if nothing is to be waited for. */
  enterAfter(place: Place, enter: () => void): void {
    const left = this.calls.get(keyOf(place))
    if (!left || place.scope === 'channel') return enter()
    left.enter = enter
    if (!left.timer) this.end(place)
  }

  /** The last one there is over. false when none was left of late. */
  end(place: Place): boolean {
    const left = this.calls.get(keyOf(place))
    if (!left) return false
    this.calls.delete(keyOf(place))
    clearTimeout(left.timer)
    left.enter?.()
    return isRecent(left)
  }

  /** Takes what the service tells of a chat's call; without more, that it has ended. true for old news. */
  hear(id: number, { active, isIn } = { active: false, isIn: false }): boolean {
    const left = this.calls.get(keyOf({ scope: 'conv', id }))
    if (!left) return false
    left.isKnown ||= isIn
    // A private call ends with either of the two.
    const goesOn = left.isGroup ? isIn : active
    if (!left.isKnown || goesOn) return isRecent(left)
    this.end(left)
    return false
  }

  /** Those of which the service may not have heard that they were left, for a connection that begins. */
  unheard(): Place[] {
    const since = Date.now() - REPEAT_MS
    const unheard = [...this.calls.values()].filter(({ isDeclined, at }) => !isDeclined && at > since)
    // What comes over it is news.
    for (const left of unheard) left.isKnown = true
    return unheard
  }

  clear(): void {
    for (const { timer } of this.calls.values()) clearTimeout(timer)
    this.calls.clear()
  }

  private awaitWord(left: Left): void {
    left.timer = setTimeout(() => {
      left.timer = undefined
      // Who was left would sit there alone for as long as a dead line is kept. The next one tells the service.
      if (!left.isDeclined && endIfSilent(WAIT_MS / 2)) this.awaitWord(left)
      else if (left.enter) this.end(left)
    }, WAIT_MS)
  }
}
