import { followSession } from '@/core/session/followSession'
import { sessionGuard } from '@/core/session/sessionGuard'

/**
 * A question to the service whose last answer is kept for as long as the same user is signed in: a screen that
 * opens again begins with it, and asks for a newer one.
 */
export function remembered<About extends [id?: number], Answer>(
  question: (...about: About) => Promise<Answer>,
) {
  const answers = new Map<number | undefined, Answer>()
  /** Rises when the user changes something: an answer that was asked for before may not know of it. */
  let changes = 0
  followSession({ end: () => answers.clear() })
  return {
    last: (...[id]: About): Answer | null => answers.get(id) ?? null,
    async ask(...about: About): Promise<Answer> {
      const isCurrent = sessionGuard()
      const changesBefore = changes
      const answer = await question(...about)
      if (isCurrent() && changes === changesBefore) answers.set(about[0], answer)
      return answer
    },
    /** For what the user has changed since. */
    keep(answer: Answer, ...[id]: About): void {
      changes += 1
      answers.set(id, answer)
    },
  }
}
