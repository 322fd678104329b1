/** Puts the socket's timers on the clock of a running call; false: they stay on the ordinary one. */
export function driveSocketTimers(_socket: unknown): boolean {
  return false
}
