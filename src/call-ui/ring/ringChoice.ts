export type RingChoice = 'answer' | 'decline'

/** Lets one answer through, however many fingers and gestures ask at once. */
export function createRingChoice() {
  let held: RingChoice | null = null
  return {
    /** false when a choice is held already. */
    take(choice: RingChoice): boolean {
      if (held) return false
      held = choice
      return true
    },
    release(): void {
      held = null
    },
  }
}
