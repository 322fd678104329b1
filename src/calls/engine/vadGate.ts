let gate: boolean | null = null

/** Whether the service wants silence held back; null until it has told. */
export const getServerVadGate = (): boolean | null => gate

export function setServerVadGate(value: unknown): void {
  if (typeof value === 'boolean') gate = value
}
