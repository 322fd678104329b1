import { files } from '@/platform/files'
import { randomBytes } from '@/platform/randomBytes'
import { isDeviceId, makeDeviceId } from './deviceRules'

const FILE = 'tavik-device.json'

let deviceId: string | null = null

function storedId(): string | null {
  try {
    const stored = JSON.parse(files.read(FILE) ?? 'null') as { id?: unknown } | null
    return isDeviceId(stored?.id) ? stored.id : null
  } catch {
    return null
  }
}

/** Tells this device from the user's others. Kept over sign-outs. */
export function getDeviceId(): string {
  if (!deviceId) {
    deviceId = storedId() ?? makeDeviceId(() => (randomBytes(1)[0] ?? 0) / 256)
    files.write(FILE, JSON.stringify({ id: deviceId }))
  }
  return deviceId
}
