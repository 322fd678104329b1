let session = new AbortController()

/** Called whenever the signed-in session changes: everything asked before it is void. */
export function newSession(): void {
  session.abort()
  session = new AbortController()
}

/** Aborts with the session. */
export const endOfSession = (): AbortSignal => session.signal

/**
 * For what may take long and is no request: a picker, a file, a timer, an answer over the socket. Notes the
 * session, and tells later whether it is still the same one.
 */
export function sessionGuard(): () => boolean {
  const end = endOfSession()
  return () => !end.aborted
}

/** How a request of a session that is over by now ends: nobody is left to be told of its outcome. */
export class SessionOver extends Error {
  constructor() {
    super('session over')
    this.name = 'SessionOver'
  }
}

/** Lets an outcome, good or bad, reach only the session that waits for it. */
export function forThisSession<Answer>(asking: Promise<Answer>): Promise<Answer> {
  const isCurrent = sessionGuard()
  return asking.finally(() => {
    if (!isCurrent()) throw new SessionOver()
  })
}
