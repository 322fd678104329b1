import { eventHub } from '../eventHub'
import type { CameraEvents } from './tavikVideoTypes'

/** What the camera of calls tells. */
export const { tell: tellCamera, on: onCamera } = eventHub<CameraEvents>()
