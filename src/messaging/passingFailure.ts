import { ApiError } from '@/core/service/apiError'

/** After this a load is tried again that failed though the connection stands. */
export const RETRY_MS = 5000

/** The network or the service failed; a refusal would only come again. */
export const isPassing = (failure: unknown): boolean =>
  failure instanceof ApiError && (failure.status === 0 || failure.status === 429 || failure.status >= 500)
