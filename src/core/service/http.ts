import { hearServiceTime } from '@/core/serviceTime'
import { networkError } from './apiError'
import { hostHeard } from './hostTime'
import { API_URL } from './serviceAddress'

export type Method = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'

interface HttpRequest {
  headers: Record<string, string>
  body?: unknown
  timeoutMs: number
  /** Nobody waits for the answer after it: a phone has few places for requests under way. */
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

const WHOLE_MS = 3 * 60_000

/** Puts each question anew that still waits for its answer. */
const unanswered = new Set<() => void>()

/**
 * After a lost line: what went over it gets no answer, and a phone may notice only after half a minute. An order
 * may have been carried out, so only questions are asked again.
 */
export function askAgain(): void {
  for (const ask of unanswered) ask()
}

/** Rejects when no whole answer came in time. */
export async function exchange(method: Method, path: string, request: HttpRequest): Promise<HttpReply> {
  const { headers, body, timeoutMs, until } = request
  const stop = new AbortController()
  const giveUp = () => stop.abort()
  until?.addEventListener('abort', giveUp)
  let timer = setTimeout(giveUp, timeoutMs)
  let isAskedAnew = false
  const askAnew = () => {
    isAskedAnew = true
    stop.abort()
  }
  // What is asked of an account may renew its token, and the old one ends with that: such an answer is waited for.
  if (method === 'GET' && !path.startsWith('/auth/')) unanswered.add(askAnew)
  const askedAt = Date.now()
  try {
    const response = await fetch(API_URL + path, {
      method,
      headers:
        body === undefined
          ? { Accept: 'application/json', ...headers }
          : { Accept: 'application/json', 'Content-Type': 'application/json', ...headers },
      body: body === undefined ? undefined : JSON.stringify(body),
      signal: stop.signal,
    })
    // The answer has begun: over a slow line a long one takes its time.
    clearTimeout(timer)
    timer = setTimeout(giveUp, WHOLE_MS)
    const answer = parse(await response.text())
    if (!answer.garbled) hearServiceTime(Date.parse(response.headers.get('date') ?? ''), askedAt)
    // The times of the answer will be compared with it.
    await hostHeard
    return { status: response.status, ok: response.ok, ...answer }
  } catch {
    if (!isAskedAnew) throw networkError()
  } finally {
    clearTimeout(timer)
    until?.removeEventListener('abort', giveUp)
    unanswered.delete(askAnew)
  }
  return exchange(method, path, request)
}
