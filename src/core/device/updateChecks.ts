import { create } from 'zustand'
import { exchange } from '@/core/service/http'
import { SERVER_URL } from '@/core/service/serviceAddress'
import { succeeds } from '@/core/succeeds'
import { buildInfo } from '@/platform/device/buildInfo'
import { foreground } from '@/platform/device/foreground'
import { links } from '@/platform/otherApps/links'
import { files } from '@/platform/storage/files'
import {
  answerKind,
  bannerShown,
  checkDue,
  type Dismissal,
  offerUrl,
  parseDismissed,
  RETRY_AFTER_FAIL_MS,
  type UpdateOffer,
  updateOffer,
} from './updateRules'

const FILE = 'tavik-update.json'
const FIRST_CHECK_MS = 8000
const TIMEOUT_MS = 10_000
const APP_ID = 'example.tavik.app'
const PLAY_PAGE = 'https://play.google.com/store/apps/details?id='

interface AppUpdate {
  offer: UpdateOffer | null
  dismissed: Dismissal | null
}

export const useAppUpdate = create<AppUpdate>(() => ({
  offer: null,
  dismissed: parseDismissed(files.read(FILE)),
}))

let lastSuccess: number | null = null
let lastFailure: number | null = null
let checking = false
let started = false
let retryTimer: ReturnType<typeof setTimeout> | null = null

export const currentVersionCode = (): number | null => buildInfo.versionCode || null

function retryLater(): void {
  retryTimer ??= setTimeout(() => {
    retryTimer = null
    if (foreground.isActive()) void checkForUpdate()
  }, RETRY_AFTER_FAIL_MS)
}

/** Never rejects. */
export async function checkForUpdate(): Promise<void> {
  if (checking) return
  checking = true
  const reply = await exchange('GET', '/app/android', { headers: {}, timeoutMs: TIMEOUT_MS }).catch(
    () => null,
  )
  checking = false
  const answer = reply && answerKind(reply.status, reply.body)
  if (!answer) {
    lastFailure = Date.now()
    retryLater()
    return
  }
  lastSuccess = Date.now()
  const offer = updateOffer({
    currentCode: currentVersionCode(),
    release: answer.release,
    installer: buildInfo.installSource,
  })
  useAppUpdate.setState({ offer })
}

export function startUpdateChecks(): void {
  if (started || !currentVersionCode()) return
  started = true
  setTimeout(() => void checkForUpdate(), FIRST_CHECK_MS)
  foreground.listen((active) => {
    if (active && checkDue(lastSuccess, Date.now(), lastFailure)) void checkForUpdate()
  })
}

export function updateBannerShownNow(): boolean {
  const { offer, dismissed } = useAppUpdate.getState()
  return bannerShown(offer, dismissed, Date.now())
}

/** Hides the banner of this version for some days. */
export function dismissUpdate(): void {
  const { offer } = useAppUpdate.getState()
  if (!offer) return
  const dismissed = { code: offer.release.versionCode, at: Date.now() }
  useAppUpdate.setState({ dismissed })
  files.write(FILE, JSON.stringify(dismissed))
}

/** false when there is no offer or nothing can open it. */
export async function openUpdate(): Promise<boolean> {
  const { offer } = useAppUpdate.getState()
  if (!offer) return false
  const appId = buildInfo.applicationId || APP_ID
  if (await succeeds(links.open(offerUrl(offer, SERVER_URL, appId)))) return true
  return offer.kind === 'play' && succeeds(links.open(PLAY_PAGE + appId))
}
