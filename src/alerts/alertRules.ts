import { readCallRecord } from '@/messaging/messages/systemEventText'

export const MESSAGE_ALERT_GAP_MS = 600

interface Circumstances {
  isOwn: boolean
  /** The user does not want to be disturbed. */
  busy: boolean
  onScreen: boolean
  inCall: boolean
}

const isWelcome = ({ isOwn, busy, onScreen, inCall }: Circumstances) =>
  !isOwn && !busy && !onScreen && !inCall

export const chatMessageAlerts = (now: Circumstances & { muted: boolean; callStart: boolean }): boolean =>
  isWelcome(now) && !now.muted && !now.callStart

export const channelMessageAlerts = (
  now: Circumstances & { light: boolean; channelMuted: boolean; serverMuted: boolean },
): boolean => isWelcome(now) && !now.light && !now.channelMuted && !now.serverMuted

/** No mute silences a mention. */
export const mentionAlerts = isWelcome

/** A starting call rings by itself. */
export const isCallStartLine = (type: string, content: unknown): boolean =>
  type === 'system' && readCallRecord(content)?.event === 'call_started'

/** A message and its mention come as two events with one id, and sound once. */
export function createNotifyOnce(size = 200): (messageId: unknown) => boolean {
  const known = new Set<number>()
  return (messageId) => {
    const id = Number(messageId)
    if (!id) return true
    if (known.has(id)) return false
    known.add(id)
    const [oldest] = known
    if (known.size > size && oldest !== undefined) known.delete(oldest)
    return true
  }
}

/** null: silence. */
export function planAlert(
  { messageSound, messageVibrate }: { messageSound: boolean; messageVibrate: boolean },
  now: number,
  lastAt: number,
): { sound: boolean; vibrate: boolean; at: number } | null {
  const isTooSoon = now >= lastAt && now - lastAt < MESSAGE_ALERT_GAP_MS
  if (isTooSoon || (!messageSound && !messageVibrate)) return null
  return { sound: messageSound, vibrate: messageVibrate, at: now }
}
