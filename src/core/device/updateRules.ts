import type { AndroidRelease } from '@/core/protocol'
import { parseJson, recordOrNull } from '@/core/unknownValues'

export interface UpdateOffer {
  kind: 'play' | 'apk'
  release: AndroidRelease
}

/** An offer put aside: of which version, and when. */
export interface Dismissal {
  code: number
  at: number
}

export const PLAY_INSTALLER = 'com.android.vending'
export const CHECK_EVERY_MS = 21_600_000
export const RETRY_AFTER_FAIL_MS = 300_000
export const DISMISS_MS = 259_200_000

const VERSION = /^\d{1,3}\.\d{1,3}\.\d{1,3}$/
const APK_PATH = /^\/desktop\/android\/[A-Za-z0-9._-]+\.apk(\?v=[0-9A-Za-z.]+)?$/
const LARGEST_CODE = 2_147_483_647

export function parseRelease(reply: unknown): AndroidRelease | null {
  const { version, versionCode, apk, play } = recordOrNull(reply) ?? {}
  if (typeof version !== 'string' || !VERSION.test(version)) return null
  if (typeof apk !== 'string' || !APK_PATH.test(apk)) return null
  if (typeof versionCode !== 'number' || !Number.isInteger(versionCode)) return null
  if (versionCode < 1 || versionCode > LARGEST_CODE) return null
  return { version, versionCode, apk, play: play === true }
}

/** null: no final answer, ask again soon. */
export function answerKind(status: number, body: unknown): { release: AndroidRelease | null } | null {
  if (status === 404) return { release: null }
  const release = status >= 200 && status <= 299 ? parseRelease(body) : null
  return release && { release }
}

/** An install from Google Play is never sent to the package file. */
export function updateOffer(facts: {
  currentCode: number | null
  release: AndroidRelease | null
  installer: string | null
}): UpdateOffer | null {
  const { currentCode, release, installer } = facts
  if (!release || !currentCode || release.versionCode <= currentCode) return null
  if (installer !== PLAY_INSTALLER) return { kind: 'apk', release }
  return release.play ? { kind: 'play', release } : null
}

/** Also true when the clock was set back to before `since`. */
const hasPassed = (span: number, since: number, now: number) => now - since >= span || now < since

export function checkDue(success: number | null, now: number, failure: number | null): boolean {
  if (failure !== null && failure > (success ?? -Infinity))
    return hasPassed(RETRY_AFTER_FAIL_MS, failure, now)
  return success === null || hasPassed(CHECK_EVERY_MS, success, now)
}

export function bannerShown(offer: UpdateOffer | null, dismissed: Dismissal | null, now: number): boolean {
  if (!offer) return false
  return dismissed?.code !== offer.release.versionCode || hasPassed(DISMISS_MS, dismissed.at, now)
}

export function parseDismissed(text: string | null): Dismissal | null {
  const { code, at } = recordOrNull(parseJson(text)) ?? {}
  return Number.isInteger(code) && Number.isFinite(at) ? { code: Number(code), at: Number(at) } : null
}

export function offerUrl({ kind, release }: UpdateOffer, serverUrl: string, appId: string): string {
  return kind === 'play' ? `market://details?id=${appId}` : serverUrl.replace(/\/+$/, '') + release.apk
}
