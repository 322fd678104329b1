import { isRecord } from '@/core/unknownValues'

/** The code and the further fields of a refused request; what has the wrong type counts as missing. */
export function refusalOf(error: unknown): { code: string | null; data: Record<string, unknown> } {
  const { code, data } = isRecord(error) ? error : {}
  return { code: typeof code === 'string' ? code : null, data: isRecord(data) ? data : {} }
}
