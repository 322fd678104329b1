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

/** Rejects when no whole answer came in time. */
export async function exchange(method: Method, path: string, request: HttpRequest): Promise<HttpReply> {
  const { headers, body, timeoutMs } = request
  const stop = new AbortController()
  const timer = setTimeout(() => stop.abort(), timeoutMs)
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
    throw networkError()
  } finally {
    clearTimeout(timer)
  }
}
