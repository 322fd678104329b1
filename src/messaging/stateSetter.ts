/** Sets a store's fields. A patch that changes nothing wakes no observer. */
export function stateSetter<State extends object>(
  get: () => State,
  setState: (patch: Partial<State>) => void,
): (patch: Partial<State>) => void {
  return (patch) => {
    const state = get()
    const keys = Object.keys(patch) as (keyof State)[]
    if (keys.some((key) => patch[key] !== state[key])) setState(patch)
  }
}
