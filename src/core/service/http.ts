import { networkError } from './apiError'
import { API_URL } from './serviceAddress'

export type Method = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'

interface HttpRequest {
  headers: Record<string, string>
  body?: unknown
  timeoutMs: number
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
  const { headers, body, timeoutMs } = request
  const stop = new AbortController()
  const timer = setTimeout(() => stop.abort(), timeoutMs)
  let isAskedAnew = false
  const askAnew = () => {
    isAskedAnew = true
    stop.abort()
  }
  if (method === 'GET') unanswered.add(askAnew)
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
    return { status: response.status, ok: response.ok, ...parse(await response.text()) }
  } catch {
    if (!isAskedAnew) throw networkError()
  } finally {
    clearTimeout(timer)
    unanswered.delete(askAnew)
  }
  return exchange(method, path, request)
}
