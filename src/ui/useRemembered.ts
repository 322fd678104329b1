import { useCallback, useEffect, useState } from 'react'
import { later } from '@/core/later'
import { SessionOver } from '@/core/session/sessionGuard'
import { useLatest } from '@/ui/useLatest'
import { useNewest } from './useNewest'

/** As `remembered` gives it. */
interface Question<Answer> {
  last(id?: number): Answer | null
  ask(id?: number): Promise<Answer>
  keep(answer: Answer, id?: number): void
}

interface Held<Answer> {
  /** The last one that is known; null when there is none. */
  answer: Answer | null
  /** `failed`: and nothing is known from before. */
  state: 'loading' | 'failed' | 'loaded'
}

/** What a screen asks the service: it begins with the last answer, until a newer one comes. */
export function useRemembered<Answer>(
  question: Question<Answer>,
  id?: number,
  onFailure: (failure: unknown) => void = () => {},
) {
  const [held, setHeld] = useState<Held<Answer>>(() => {
    const answer = question.last(id)
    return { answer, state: answer === null ? 'loading' : 'loaded' }
  })
  const askAnew = useNewest()
  const tell = useLatest(onFailure)

  const load = useCallback(async () => {
    const isWanted = askAnew()
    setHeld((old) => (old.state === 'failed' ? { ...old, state: 'loading' } : old))
    try {
      const answer = await question.ask(id)
      if (isWanted()) setHeld({ answer, state: 'loaded' })
    } catch (failure) {
      if (!isWanted() || failure instanceof SessionOver) return
      setHeld((old) => (old.answer === null ? { ...old, state: 'failed' } : old))
      tell(failure)
    }
  }, [question, id, askAnew, tell])
  // The screen itself comes first.
  useEffect(() => later(0, load), [load])

  /** For what the user has changed. An answer on its way knows nothing of it, and is dropped. */
  const change = useCallback(
    (to: (answer: Answer) => Answer) => {
      askAnew()
      const last = question.last(id)
      if (last === null) return
      const answer = to(last)
      question.keep(answer, id)
      setHeld({ answer, state: 'loaded' })
    },
    [question, id, askAnew],
  )
  return { ...held, load, change }
}
