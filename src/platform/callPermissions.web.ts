/** True when calls may use the microphone. */
export async function askMicrophone(): Promise<boolean> {
  try {
    const { state } = await navigator.permissions.query({ name: 'microphone' as PermissionName })
    if (state !== 'prompt') return state === 'granted'
  } catch {
    // This browser tells only when the microphone is opened.
  }
  try {
    const stream = await navigator.mediaDevices.getUserMedia({ audio: true })
    for (const track of stream.getTracks()) track.stop()
    return true
  } catch {
    return false
  }
}

/** Whatever the answer is, calls go on. Browsers hear the question only after a touch. */
export async function askNotifications(): Promise<void> {
  if (typeof Notification === 'undefined' || Notification.permission !== 'default') return
  if (navigator.userActivation?.isActive) await Notification.requestPermission().catch(() => {})
}
