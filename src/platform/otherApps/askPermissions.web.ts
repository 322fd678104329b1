import { closeStream } from '@/platform/calls/closeStream.web'

async function ask(name: 'microphone' | 'camera'): Promise<boolean> {
  try {
    const { state } = await navigator.permissions.query({ name: name as PermissionName })
    if (state !== 'prompt') return state === 'granted'
  } catch {
    // This browser tells only when the device is opened.
  }
  try {
    const stream = await navigator.mediaDevices.getUserMedia({
      [name === 'camera' ? 'video' : 'audio']: true,
    })
    closeStream(stream)
    return true
  } catch {
    return false
  }
}

/** True when the app may use it. */
export const askMicrophone = (): Promise<boolean> => ask('microphone')
export const askCamera = (): Promise<boolean> => ask('camera')

/** Whatever the answer is, calls go on. Browsers hear the question only after a touch. */
export async function askNotifications(): Promise<void> {
  if (typeof Notification === 'undefined' || Notification.permission !== 'default') return
  if (navigator.userActivation?.isActive) await Notification.requestPermission().catch(() => {})
}
