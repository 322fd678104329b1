/** One thing that a browser refuses leaves the others in place. */
export function guard(patch: () => void): void {
  try {
    patch()
  } catch {
    // Stays as the browser has it.
  }
}

/** Puts a member over the one that a browser's object has. */
export function override(target: object, name: string, value: unknown): void {
  Object.defineProperty(target, name, { value, configurable: true, writable: true })
}
