import { parseJson, recordOrNull } from '@/core/unknownValues'
import { randomBytes } from '@/platform/device/randomBytes'
import { files } from '@/platform/storage/files'
import { isDeviceId, makeDeviceId } from './deviceRules'

const FILE = 'tavik-device.json'

let deviceId: string | null = null

function storedId(): string | null {
  const id = recordOrNull(parseJson(files.read(FILE)))?.id
  return isDeviceId(id) ? id : null
}

/** Tells this device from the user's others. Kept over sign-outs. */
export function getDeviceId(): string {
  if (!deviceId) {
    deviceId = storedId() ?? makeDeviceId(() => (randomBytes(1)[0] ?? 0) / 256)
    files.write(FILE, JSON.stringify({ id: deviceId }))
  }
  return deviceId
}
