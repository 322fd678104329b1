import { useEffect, useRef, useState } from 'react'
import type { AbroadThread } from '@/core/protocol'
import { api } from '@/core/service/api'
import { readAbroadThread } from './abroadThreadRecord'

const POLL_MS = 20_000

/** The exchange with the service's staff, asked for again and again while it is shown. */
export function useAbroadThread(): {
  thread: AbroadThread | null
  /** For the answer to something that the user has just changed. */
  take: (thread: AbroadThread) => void
} {
  const [thread, setThread] = useState<AbroadThread | null>(null)
  const taken = useRef(0)

  function take(answer: AbroadThread): void {
    taken.current += 1
    setThread(readAbroadThread(answer))
  }

  useEffect(() => {
    let shown = true
    async function poll(): Promise<void> {
      const before = taken.current
      const answer = await api.abroadThread()
      // An answer taken meanwhile may hold a message that this one does not know yet.
      if (shown && before === taken.current) take(answer)
    }
    const ask = () => void poll().catch(() => undefined)
    ask()
    const timer = setInterval(ask, POLL_MS)
    return () => {
      shown = false
      clearInterval(timer)
    }
  }, [])

  return { thread, take }
}
