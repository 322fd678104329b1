/** Waits for the ring of a call that a notice announced. Nothing can ring yet, so the wait is over at once. */
export function expectRing(_conversationId: number, _answer: boolean, onOver: () => void): void {
  onOver()
}

export function noteRealtimeConnected(_connected: boolean): void {}
