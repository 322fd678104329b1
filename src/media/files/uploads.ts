import { pause } from '@/core/pause'
import type { Uploaded } from '@/core/protocol'
import { ApiError, isPassing, networkError } from '@/core/service/apiError'
import { retryDelayMs } from '@/core/service/retryDelay'
import { API_URL } from '@/core/service/serviceAddress'
import { getSocket, registerSocketHandlers } from '@/core/service/socket'
import { isGateCode } from '@/core/session/accountGate'
import { getAuthToken } from '@/core/session/accountTokens'
import { endOfSession, sessionGuard } from '@/core/session/sessionGuard'
import { settleTokenChanges } from '@/core/session/tokenRenewals'
import { parseJson, recordOrNull, textOf, textOrNull } from '@/core/unknownValues'
import { monotonicNow } from '@/platform/device/monotonic'
import { uploadForm } from '@/platform/media/uploadForm'

/** A local file that goes up. */
export interface UploadSource {
  uri: string
  name: string
  mimeType?: string
}

/** Only the address is sure. */
export type UploadResult = Pick<Uploaded, 'url'> & Partial<Omit<Uploaded, 'url'>>

/** Hears which part of the request has been sent, from 0 to 1. */
export type OnProgress = (fraction: number) => void

const KINDS = ['image', 'video', 'file'] as const
/** How long a file for a message is tried anew while the app has a connection: the fault lies elsewhere then. */
const PATIENCE_MS = 5 * 60_000
const DISK_FULL = 507
/** After a gap in the line a request that goes on by itself has done so by then. */
const STILL_MS = 2 * 60_000

type Timer = ReturnType<typeof setTimeout>

/** Each with the timer that ends it: phones let a request wait for ever whose connection died without a word. */
const underWay = new Map<XMLHttpRequest, Timer | undefined>()
registerSocketHandlers({
  connect() {
    for (const [request, timer] of underWay) {
      clearTimeout(timer)
      underWay.set(
        request,
        setTimeout(() => request.abort(), STILL_MS),
      )
    }
  },
})

/** What goes on into a message, and with it into the file of those that wait, is read field by field. */
function readUpload(answer: unknown): (UploadResult & { anim?: unknown }) | null {
  const { url, fileName, fileSize, type, anim } = recordOrNull(answer) ?? {}
  if (!textOf(url)) return null
  return {
    url: textOf(url),
    fileName: textOf(fileName) || undefined,
    fileSize: typeof fileSize === 'number' ? fileSize : undefined,
    type: KINDS.find((kind) => kind === type),
    anim,
  }
}

/** Unlike a REST call, a refused upload ends no session: the next call will tell. */
function postForm(
  path: string,
  form: FormData,
  token: string | null,
  onProgress?: OnProgress,
  until?: AbortSignal,
): Promise<UploadResult & { anim?: unknown }> {
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest()
    const giveUp = () => request.abort()
    request.open('POST', API_URL + path)
    if (token) request.setRequestHeader('Authorization', `Bearer ${token}`)
    request.upload.onprogress = ({ lengthComputable, loaded, total }) => {
      clearTimeout(underWay.get(request))
      if (lengthComputable && total > 0) onProgress?.(loaded / total)
    }
    request.onload = () => {
      const { status, responseText } = request
      const answer = parseJson(responseText)
      const uploaded = status >= 200 && status < 300 ? readUpload(answer) : null
      const { error, code } = recordOrNull(answer) ?? {}
      if (uploaded) resolve(uploaded)
      else reject(new ApiError(textOf(error) || `HTTP ${status}`, status, textOrNull(code)))
    }
    request.onerror = request.onabort = request.ontimeout = () => reject(networkError())
    request.onloadend = () => {
      until?.removeEventListener('abort', giveUp)
      clearTimeout(underWay.get(request))
      underWay.delete(request)
    }
    underWay.set(request, undefined)
    until?.addEventListener('abort', giveUp)
    request.send(form)
  })
}

const isAtGate = (failure: unknown): boolean => failure instanceof ApiError && isGateCode(failure.code)

const mayPass = (failure: unknown): boolean =>
  isAtGate(failure) || (isPassing(failure) && !(failure instanceof ApiError && failure.status === DISK_FULL))

/** Another request may renew the token while a file goes up, and the old one ends with that. */
async function hasNewToken(refused: string | null, failure: unknown): Promise<boolean> {
  if (!(failure instanceof ApiError && failure.status === 401)) return false
  await settleTokenChanges()
  return getAuthToken() !== refused
}

async function postFile(
  path: string,
  part: string,
  { uri, name, mimeType }: UploadSource,
  onProgress?: OnProgress,
  isForMessage = false,
): Promise<UploadResult & { anim?: unknown }> {
  const isCurrent = sessionGuard()
  // Its message would go out as somebody else, and the line belongs to the next account.
  const until = isForMessage ? endOfSession() : undefined
  const type = mimeType || 'application/octet-stream'
  const form = await uploadForm(part, { uri, name, mimeType: type }).catch(() => null)
  if (!form || !isCurrent()) throw networkError()

  let failedAt = Infinity
  for (let tries = 1; ; tries += 1) {
    const token = getAuthToken()
    try {
      return await postForm(path, form, token, onProgress, until)
    } catch (failure) {
      if ((await hasNewToken(token, failure)) && isCurrent()) continue
      // Without a connection it waits for one, as texts do.
      failedAt = getSocket()?.connected ? Math.min(failedAt, monotonicNow()) : Infinity
      if (!isForMessage || !mayPass(failure) || monotonicNow() - failedAt >= PATIENCE_MS) throw failure
      // A gate lets no connection through either, and would refuse the whole file each time.
      do await pause(retryDelayMs(tries))
      while (isAtGate(failure) && isCurrent() && !getSocket()?.connected)
      if (!isCurrent()) throw failure
    }
  }
}

/** Stores a picture of a group or server. */
export const uploadFile = (source: UploadSource, onProgress?: OnProgress): Promise<UploadResult> =>
  postFile('/upload', 'file', source, onProgress)

/** Stores a file for a message. Without a line it tries again by itself: what was said cannot be said anew. */
export const uploadForMessage = (source: UploadSource, onProgress: OnProgress): Promise<UploadResult> =>
  postFile('/upload', 'file', source, onProgress, true)

/** Gives the address of the user's new picture. */
export async function uploadAvatar(source: UploadSource, onProgress?: OnProgress): Promise<string> {
  return (await postFile('/upload/avatar', 'avatar', source, onProgress)).url
}

export async function uploadBanner(
  source: UploadSource,
  onProgress?: OnProgress,
): Promise<{ url: string; anim: unknown }> {
  const { url, anim = null } = await postFile('/upload/banner', 'banner', source, onProgress)
  return { url, anim }
}
