import { t, type TextKey } from '@/i18n/text'

/**
 * What the phone's settings call a kind of notices. Each way to tell of it stands there by itself; the usual one,
 * with sound and vibration, has the plain name.
 */
export function noticeKindName(
  kind: TextKey,
  { sound, vibrate }: { sound: boolean; vibrate: boolean },
  ways: { sound: TextKey; vibrate: TextKey },
): string {
  if (sound && vibrate) return t(kind)
  const way = sound ? ways.sound : vibrate ? ways.vibrate : 'chats.muted'
  return `${t(kind)} · ${t(way)}`
}
