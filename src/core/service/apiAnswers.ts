import { isRecord } from '@/core/unknownValues'
import { ApiError, isMissingRoute, networkError } from './apiError'
import type { Method } from './http'
import { sendOp, type SendOptions } from './restClient'

type Args = [method: Method, path: string, body?: object, options?: SendOptions]

/** For answers of which nothing is read. */
export async function done(...args: Args): Promise<void> {
  await sendOp(...args)
}

/** For what takes something away: a second try that finds it gone has done its work. */
export const gone = (...args: Args): Promise<void> =>
  done(...args).catch((failure: unknown) => {
    if (!(failure instanceof ApiError) || failure.status !== 404 || isMissingRoute(failure)) throw failure
  })

/** What is no record at all can only come from something else than the service. */
export async function record<T extends object>(...args: Args): Promise<T> {
  const reply = await sendOp(...args)
  if (!isRecord(reply)) throw networkError()
  return reply as T
}

/** Gives the records of the list; anything else in it is left out. */
export async function list<T extends object>(...args: Args): Promise<T[]> {
  const reply = await sendOp(...args)
  if (!Array.isArray(reply)) throw networkError()
  return reply.filter((item: unknown): item is T => typeof item === 'object' && item !== null)
}
