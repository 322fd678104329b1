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
  timer?: ReturnType<typeof setTimeout>
}

/** A service that has said nothing by then will say nothing more. */
const WAIT_MS = 5000
/** Later the user may have joined by another device, and the service gives this one up by itself. */
const REPEAT_MS = 20_000

const keyOf = ({ scope, id }: Place) => `${scope}:${id}`

/**
 * The calls that the user has left or declined on this device, until the service says that they are over. Its word
 * names the chat or channel, not the call: the next call there begins only then, and so takes no word for its own
 * that is of the last one.
 */
export class LeftCalls {
  private readonly calls = new Map<string, Left>()

  add(
    { scope, id, isGroup }: Pick<Call, 'scope' | 'id' | 'isGroup'>,
    how: Pick<Left, 'isDeclined' | 'isKnown'>,
  ): void {
    this.calls.set(keyOf({ scope, id }), { scope, id, isGroup, at: Date.now(), ...how })
  }

  has(place: Place): boolean {
    return this.calls.has(keyOf(place))
  }

  /** Enters a call there: at once, if the last one is over. */
  enterAfter(place: Place, enter: () => void): void {
    const left = this.calls.get(keyOf(place))
    if (!left) return enter()
    clearTimeout(left.timer)
    left.enter = enter
    const waitMs = left.at + WAIT_MS - Date.now()
    if (waitMs > 0) left.timer = setTimeout(() => this.end(place), waitMs)
    else this.end(place)
  }

  /** The last one there is over. false when none was left. */
  end(place: Place): boolean {
    const left = this.calls.get(keyOf(place))
    if (!left) return false
    this.calls.delete(keyOf(place))
    clearTimeout(left.timer)
    left.enter?.()
    return true
  }

  /** Takes what the service tells of a chat's call; without more, that it has ended. */
  hear(id: number, { active, isIn } = { active: false, isIn: false }): void {
    const left = this.calls.get(keyOf({ scope: 'conv', id }))
    if (!left) return
    left.isKnown ||= isIn
    // A private call ends with either of the two.
    const goesOn = left.isGroup ? isIn : active
    if (left.isKnown && !goesOn) this.end(left)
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
}
