import { parseJson, recordOrNull } from '@/core/unknownValues'
import { randomBytes } from '@/platform/device/randomBytes'
import { files } from '@/platform/storage/files'

const FILE = 'tavik-device.json'
const ID = /^[A-Za-z0-9_-]{16,64}$/
const ID_LENGTH = 32
const ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_'

let deviceId: string | null = null

function storedId(): string | null {
  const id = recordOrNull(parseJson(files.read(FILE)))?.id
  return typeof id === 'string' && ID.test(id) ? id : null
}

// Each of the 64 characters is as likely as any other.
const makeId = () => Array.from(randomBytes(ID_LENGTH), (byte) => ALPHABET[byte % ALPHABET.length]).join('')

/** Tells this device from the user's others. Kept over sign-outs. */
export function getDeviceId(): string {
  if (!deviceId) {
    deviceId = storedId() ?? makeId()
    files.write(FILE, JSON.stringify({ id: deviceId }))
  }
  return deviceId
}
