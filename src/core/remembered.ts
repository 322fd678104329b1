import { followSession } from './followSession'
import { sessionGuard } from './sessionGuard'

/**
 * A question to the service whose last answer is kept for as long as the same user is signed in: a screen that
 * opens again begins with it, and asks for a newer one.
 */
export function remembered<About extends [id?: number], Answer>(
  question: (...about: About) => Promise<Answer>,
) {
  const answers = new Map<number | undefined, Answer>()
  followSession({ end: () => answers.clear() })
  return {
    last: (...[id]: About): Answer | null => answers.get(id) ?? null,
    async ask(...about: About): Promise<Answer> {
      const isCurrent = sessionGuard()
      const answer = await question(...about)
      if (isCurrent()) answers.set(about[0], answer)
      return answer
    },
    /** For what the user has changed since. */
    keep: (answer: Answer, ...[id]: About): void => void answers.set(id, answer),
  }
}
