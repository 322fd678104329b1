/** For what comes from outside: the service, a stored file, another program. */
export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

export const recordOrNull = (value: unknown) => (isRecord(value) ? value : null)

/** '' for anything else. */
export const textOf = (value: unknown): string => (typeof value === 'string' ? value : '')

/** null also for what is no JSON. */
export function parseJson(text: string | null | undefined): unknown {
  try {
    return JSON.parse(text || 'null')
  } catch {
    return null
  }
}
