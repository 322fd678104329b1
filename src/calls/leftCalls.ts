import type { Call } from './callState'

type Place = Pick<Call, 'scope' | 'id'>

interface Left extends Place {
  /** Epoch ms. */
  at: number
  /** The service has said that the user is gone. */
  isKnown: boolean
}

/** So long the service may still speak of a stay that has ended. */
const ECHO_MS = 5000
/** Later the user may have joined by another device, and the service gives this one up by itself. */
const REPEAT_MS = 20_000

const keyOf = ({ scope, id }: Place) => `${scope}:${id}`

/** The calls that the user has left on this device. */
export class LeftCalls {
  private readonly calls = new Map<string, Left>()

  add({ scope, id }: Place): void {
    this.calls.set(keyOf({ scope, id }), { scope, id, at: Date.now(), isKnown: false })
  }

  /** Whether what the service says of this call may be about the stay before. */
  isEcho(place: Place): boolean {
    const left = this.calls.get(keyOf(place))
    return left !== undefined && Date.now() - left.at < ECHO_MS
  }

  /** Whether the service has not taken note of the leaving yet. */
  isUnheard(place: Place): boolean {
    return this.isEcho(place) && !this.calls.get(keyOf(place))?.isKnown
  }

  noteKnown(place: Place): void {
    const left = this.calls.get(keyOf(place))
    if (left) left.isKnown = true
  }

  forget(place: Place): void {
    this.calls.delete(keyOf(place))
  }

  /** Those of which the service may not have heard that they were left. */
  unknown(): Place[] {
    const since = Date.now() - REPEAT_MS
    return [...this.calls.values()].filter(({ isKnown, at }) => !isKnown && at > since)
  }

  clear(): void {
    this.calls.clear()
  }
}
