import { useEffect, useState } from 'react'
import { later } from '@/core/later'

/** Follows the value `ms` behind: what changes again within that time is passed over. */
export function useSettled<Value>(value: Value, ms: number, first = value): Value {
  const [settled, setSettled] = useState(first)
  useEffect(() => later(ms, () => setSettled(value)), [value, ms])
  return settled
}

/** True once so long has passed. */
export const useWaited = (ms: number): boolean => useSettled<boolean>(true, ms, false)
