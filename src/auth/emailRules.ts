export const EMAIL_MAX = 254
const ADDRESS = /^[^@\s]{1,64}@(?:[a-z0-9](?:[a-z0-9-]*[a-z0-9])?\.)+[a-z]{2,}$/

/** The address as the service takes it; null when it is none. */
export function cleanEmail(text: unknown): string | null {
  if (typeof text !== 'string') return null
  const address = text.trim().toLowerCase()
  return address.length <= EMAIL_MAX && ADDRESS.test(address) ? address : null
}
