/** The longest wait for a ring that a notice announced, and the longest once the service can be heard. */
const CAP_MS = 45_000
const GRACE_MS = 7000

interface ExpectedRing {
  conversationId: number
  /** The user has answered on the notice already. */
  answer: boolean
  onOver: () => void
  cap: ReturnType<typeof setTimeout>
  grace: ReturnType<typeof setTimeout> | undefined
}

let expected: ExpectedRing | null = null
let connected = false

/** Ends the wait without a word; gives what was waited for. */
export function takeExpectedRing(): ExpectedRing | null {
  const taken = expected
  clearTimeout(taken?.cap)
  clearTimeout(taken?.grace)
  expected = null
  return taken
}

export const isExpected = (conversationId: number | null): boolean =>
  expected !== null && expected.conversationId === conversationId

export function giveUpExpected(conversationId: number): void {
  if (!isExpected(conversationId)) return
  takeExpectedRing()?.onOver()
}

export function awaitRing(conversationId: number, answer: boolean, onOver: () => void): void {
  const giveUp = () => giveUpExpected(conversationId)
  expected = { conversationId, answer, onOver, cap: setTimeout(giveUp, CAP_MS), grace: undefined }
  noteRealtimeConnected(connected)
}

export function noteRealtimeConnected(isConnected: boolean): void {
  connected = isConnected
  if (!expected) return
  const { conversationId, grace } = expected
  if (isConnected) expected.grace = grace ?? setTimeout(() => giveUpExpected(conversationId), GRACE_MS)
  else {
    clearTimeout(grace)
    expected.grace = undefined
  }
}
