import { randomBytes } from '@/platform/device/randomBytes'

const BYTES = 16

/** Tells one call on one device from every other. */
export const newSeat = (): string =>
  btoa(String.fromCharCode(...randomBytes(BYTES)))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
    .replaceAll('=', '')
