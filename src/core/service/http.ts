import { hearServiceTime } from '@/core/serviceTime'
import { networkError } from './apiError'
import { hostHeard } from './hostTime'
import { API_URL } from './serviceAddress'

export type Method = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'

interface HttpRequest {
  headers: Record<string, string>
  body?: unknown
  /** How long the answer may take to begin. */
  timeoutMs: number
  /**
   * Ends the request: a phone has few places for those under way. Given with questions that change nothing, however
   * often they are asked; only these are asked again after a lost line.
   */
  until?: AbortSignal
}

export interface HttpReply {
  status: number
  ok: boolean
  /** null when the answer was empty or garbled. */
  body: unknown
  /** It is no JSON: it came from something else than the service, as a hotel's sign-in page. */
  garbled: boolean
}

function parse(text: string): Pick<HttpReply, 'body' | 'garbled'> {
  try {
    return { body: text ? JSON.parse(text) : null, garbled: false }
  } catch {
    return { body: null, garbled: true }
  }
}

/** Over a slow line a long answer takes its time once it has begun. */
const WHOLE_MS = 3 * 60_000

/** Puts each question anew that still waits for its answer. */
const unanswered = new Set<() => void>()

/** After a lost line: what went over it gets no answer, and a phone may notice only after half a minute. */
export function askAgain(): void {
  for (const ask of unanswered) ask()
}

/** Rejects when no whole answer came in time. */
export async function exchange(method: Method, path: string, request: HttpRequest): Promise<HttpReply> {
  const { headers, body, timeoutMs, until } = request
  const stop = new AbortController()
  const giveUp = () => stop.abort()
  // A phone may keep the text of such an answer back for ever.
  const givenUp = new Promise<never>((_, reject) => stop.signal.addEventListener('abort', reject))
  let timer = setTimeout(giveUp, timeoutMs)
  let isAskedAnew = false
  const askAnew = () => {
    isAskedAnew = true
    giveUp()
  }
  if (until) {
    until.addEventListener('abort', giveUp)
    unanswered.add(askAnew)
  }
  const askedAt = Date.now()
  try {
    const asking = fetch(API_URL + path, {
      method,
      headers:
        body === undefined
          ? { Accept: 'application/json', ...headers }
          : { Accept: 'application/json', 'Content-Type': 'application/json', ...headers },
      body: body === undefined ? undefined : JSON.stringify(body),
      signal: stop.signal,
    })
    const response = await Promise.race([asking, givenUp])
    clearTimeout(timer)
    timer = setTimeout(giveUp, WHOLE_MS)
    const text = await Promise.race([response.text(), givenUp])
    const reply = { status: response.status, ok: response.ok, ...parse(text) }
    // Of an answer that is given up, a phone hands over what has come so far.
    if (!stop.signal.aborted) {
      const date = response.headers.get('date')
      // The times of the answer will be compared with the service's own.
      if (date === null) await hostHeard
      else if (!reply.garbled) hearServiceTime(Date.parse(date), askedAt)
      return reply
    }
  } catch {
    // No answer, or only a part of it.
  } finally {
    clearTimeout(timer)
    until?.removeEventListener('abort', giveUp)
    unanswered.delete(askAnew)
  }
  if (!isAskedAnew) throw networkError()
  return exchange(method, path, request)
}
