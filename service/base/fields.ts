import { badRequest } from './refusal'

const MAX_TEXT = 20_000

/** Reads what a client sent. What does not fit ends the request with a refusal. */
export class Fields {
  private readonly values: Record<string, unknown>

  constructor(source: unknown) {
    const isRecord = typeof source === 'object' && source !== null && !Array.isArray(source)
    this.values = isRecord ? (source as Record<string, unknown>) : {}
  }

  raw(name: string): unknown {
    return Object.hasOwn(this.values, name) ? this.values[name] : undefined
  }

  has(name: string): boolean {
    return this.raw(name) !== undefined
  }

  names(): string[] {
    return Object.keys(this.values)
  }

  all(): Record<string, unknown> {
    return this.values
  }

  /** A text, or null when it is absent or null. */
  optionalText(name: string, most = MAX_TEXT): string | null {
    const value = this.raw(name)
    if (value === undefined || value === null) return null
    if (typeof value !== 'string' || value.length > most) badRequest()
    return value
  }

  text(name: string, most?: number): string {
    return this.optionalText(name, most) ?? badRequest()
  }

  /** A positive whole number; digits as text count too, as addresses carry them. */
  optionalId(name: string): number | null {
    const value = this.raw(name)
    if (value === undefined || value === null || value === '') return null
    return idOf(value) ?? badRequest()
  }

  id(name: string): number {
    return this.optionalId(name) ?? badRequest()
  }

  number(name: string): number {
    const value = this.raw(name)
    if (typeof value !== 'number' || !Number.isFinite(value)) badRequest()
    return value
  }

  flag(name: string): boolean {
    const value = this.raw(name)
    if (typeof value !== 'boolean') badRequest()
    return value
  }

  oneOf<T extends string>(name: string, words: readonly T[]): T {
    return words.find((word) => word === this.raw(name)) ?? badRequest()
  }

  list(name: string, most: number): unknown[] {
    const value = this.raw(name)
    if (!Array.isArray(value) || value.length > most) badRequest()
    return value
  }

  /** A record inside this one, or null when it is absent or null. */
  inner(name: string): Fields | null {
    const value = this.raw(name)
    if (value === undefined || value === null) return null
    if (typeof value !== 'object' || Array.isArray(value)) badRequest()
    return new Fields(value)
  }
}

export function idOf(value: unknown): number | null {
  const number = typeof value === 'string' && /^\d{1,15}$/.test(value) ? Number(value) : value
  return typeof number === 'number' && Number.isSafeInteger(number) && number > 0 ? number : null
}
