/** Spreads the reloads of a server's members over a second. */
export function changedDelay(random = Math.random()): number {
  return 300 + Math.floor(random * 1200)
}

export interface ServerChangePlan {
  list: boolean
  summaries: boolean
  detail: boolean
  /** The right to see the open channel may be new. */
  rejoin: boolean
}

export function planServerChange(kinds: ReadonlySet<string>, isLoaded: boolean): ServerChangePlan {
  const has = (...wanted: string[]) => wanted.some((kind) => kinds.has(kind))
  return {
    list: has('server', 'detail'),
    summaries: !isLoaded && has('channels'),
    detail: isLoaded && has('server', 'detail', 'channels', 'roles'),
    rejoin: isLoaded && has('roles', 'detail'),
  }
}
