const DEVICE_ID_RE = /^[A-Za-z0-9_-]{16,64}$/
const DEVICE_ID_LENGTH = 32
const ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_'
const XIAOMI_FAMILY = ['xiaomi', 'redmi', 'poco']

export function isDeviceId(value: unknown): value is string {
  return typeof value === 'string' && DEVICE_ID_RE.test(value)
}

/** `random` gives numbers in [0, 1). */
export function makeDeviceId(random: () => number = Math.random): string {
  const pick = () => ALPHABET.charAt(Math.floor(random() * ALPHABET.length) % ALPHABET.length)
  return Array.from({ length: DEVICE_ID_LENGTH }, pick).join('')
}

/** The away flag to tell the service now; null when it knows already or cannot be told. */
export function awayToSend(state: {
  away: boolean
  told: boolean | null
  connected: boolean
}): boolean | null {
  return state.connected && state.told !== state.away ? state.away : null
}

function utf8Text(bytes: number[]): string {
  try {
    return decodeURIComponent(bytes.map((byte) => `%${byte.toString(16).padStart(2, '0')}`).join(''))
  } catch {
    return String.fromCharCode(...bytes)
  }
}

/** Reads plain Base64 too. null for any other character. */
export function base64UrlDecode(text: string): string | null {
  const bytes: number[] = []
  let held = 0
  let bits = 0
  for (const character of text.replaceAll('+', '-').replaceAll('/', '_').replace(/=+$/, '')) {
    const index = ALPHABET.indexOf(character)
    if (index < 0) return null
    held = ((held << 6) | index) & 0xffff
    bits += 6
    if (bits < 8) continue
    bits -= 8
    bytes.push((held >> bits) & 0xff)
  }
  return utf8Text(bytes)
}

/** Their phones hide notification settings of their own from other apps. */
export function isXiaomiFamily(manufacturer: string | null, brand: string | null): boolean {
  return [manufacturer, brand].some((name) => XIAOMI_FAMILY.includes((name ?? '').trim().toLowerCase()))
}
