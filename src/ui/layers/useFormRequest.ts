import { useCallback, useEffect, useMemo, useRef, useState } from 'react'
import { SessionOver } from '@/core/session/sessionGuard'
import { toast } from '@/ui/toast/toast'

interface RequestState {
  submitting: boolean
  error: string | null
}

const IDLE: RequestState = { submitting: false, error: null }

interface Sent<Answer> {
  answer: Answer
  /** The form that sent it is still open. */
  isOpen: boolean
}

/**
 * The request behind a form dialog. The form can be left while it runs, and opened again: what comes of an
 * older opening never touches a later one.
 */
export function useFormRequest() {
  const opening = useRef(0)
  /** The opening whose request is under way: a second Enter may come before the form shows that. */
  const sending = useRef<number | null>(null)
  const [state, setState] = useState(IDLE)

  /** For every opening and closing. */
  const reset = useCallback(() => {
    opening.current += 1
    setState(IDLE)
  }, [])
  useEffect(
    () => () => {
      opening.current += 1
    },
    [],
  )

  const setError = useCallback((error: string | null) => setState((now) => ({ ...now, error })), [])

  /** null when it failed: the form then shows why, or a toast does once the form is gone. */
  const send = useCallback(
    async <Answer>(
      ask: () => Promise<Answer>,
      errorText: (failure: unknown) => string,
    ): Promise<Sent<Answer> | null> => {
      const own = opening.current
      if (sending.current === own) return null
      sending.current = own
      setState({ submitting: true, error: null })
      try {
        const answer = await ask()
        if (own === opening.current) setState(IDLE)
        return { answer, isOpen: own === opening.current }
      } catch (failure) {
        if (failure instanceof SessionOver) return null
        if (own === opening.current) setState({ submitting: false, error: errorText(failure) })
        else toast(errorText(failure))
        return null
      } finally {
        if (sending.current === own) sending.current = null
      }
    },
    [],
  )
  return useMemo(() => ({ ...state, setError, reset, send }), [state, setError, reset, send])
}
