/** Every failed request. */
export class ApiError extends Error {
  constructor(
    /** The service's own sentence, "HTTP 502" without one, or "network". */
    message: string,
    /** 0 when no answer of the service was read. */
    readonly status: number,
    readonly code: string | null = null,
    readonly retryAfterS: number | null = null,
    /** The whole answer; some refusals carry more fields. */
    readonly data: unknown = null,
  ) {
    super(message)
    this.name = 'ApiError'
  }
}

export const networkError = () => new ApiError('network', 0)

/** No answer came from the service itself: what was asked for may have been done. */
export const isUnanswered = (error: unknown): boolean =>
  error instanceof ApiError && (error.status === 0 || error.status >= 500)

/** The network or the service failed; a refusal would only come again. */
export const isPassing = (error: unknown): boolean =>
  isUnanswered(error) || (error instanceof ApiError && error.status === 429)

/** After this a load is tried again that failed so though the connection stands. */
export const RETRY_MS = 5000

/** The service keeps what was asked for from this user, or does not have it any more. */
export const isShutOut = (error: unknown): boolean =>
  error instanceof ApiError && (error.status === 403 || error.status === 404)

/** The service does not know the route at all; it would name its own reason otherwise. */
export const isMissingRoute = (error: unknown): boolean =>
  error instanceof ApiError && error.status === 404 && error.message === 'HTTP 404'
