import { create } from 'zustand'
import { apiErrorText } from '@/core/service/serverErrorText'
import { followSession } from '@/core/session/followSession'
import { endOfSession } from '@/core/session/sessionGuard'
import { t } from '@/i18n/text'
import { toast } from '@/ui/toast/toast'

/** What is going up just now. */
export interface UploadState {
  name: string
  fraction: number
  /** For what was not sent: tries again, or gives it up. */
  decide?: (again: boolean) => void
}

interface Upload extends UploadState {
  place: string
  /** It goes on with the next session of its account. */
  isKept: boolean
}

/** By the place where they will be posted: a screen that opens again shows them again. */
const useUploads = create<{ uploads: ReadonlyMap<symbol, Upload> }>()(() => ({ uploads: new Map() }))

/** Of several it is the one that began last. */
export const useUpload = (place: string): UploadState | null =>
  useUploads(({ uploads }) => [...uploads.values()].findLast((upload) => upload.place === place) ?? null)

export const hasUploads = (): boolean => useUploads.getState().uploads.size > 0

export const uploadFailed = (error: unknown) => toast(apiErrorText(error, t('chat.uploadFailed')))

const show = (key: symbol, upload: Upload) =>
  useUploads.setState(({ uploads }) => ({ uploads: new Map(uploads).set(key, upload) }))

const hide = (key: symbol) =>
  useUploads.setState(({ uploads }) => ({
    uploads: new Map([...uploads].filter(([other]) => other !== key)),
  }))

export function beginUpload(place: string, name: string, isKept = false) {
  const key = Symbol(name)
  const upload = { place, name, isKept }
  show(key, { ...upload, fraction: 0 })
  return {
    progress: (fraction: number) => {
      if (useUploads.getState().uploads.has(key)) show(key, { ...upload, fraction })
    },
    end: () => hide(key),
  }
}

/** Shows what was not sent until the user decides. false also when the session ends before. */
export function wantsAgain(place: string, name: string, isKept: boolean): Promise<boolean> {
  const key = Symbol(name)
  return new Promise<boolean>((decide) => {
    show(key, { place, name, isKept, fraction: 0, decide })
    endOfSession().addEventListener('abort', () => decide(false))
  }).finally(() => hide(key))
}

// They never go out as somebody else, and the user has pressed "Send".
followSession({
  end() {
    const left = [...useUploads.getState().uploads.values()]
    useUploads.setState({ uploads: new Map() })
    if (left.some(({ isKept }) => !isKept)) toast(t('chat.uploadFailed'))
  },
})
