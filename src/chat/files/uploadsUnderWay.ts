import { create } from 'zustand'
import { apiErrorText } from '@/core/service/serverErrorText'
import { followSession } from '@/core/session/followSession'
import { t } from '@/i18n/text'
import { toast } from '@/ui/toast/toast'

/** What is going up just now. */
export interface UploadState {
  name: string
  fraction: number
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

export function beginUpload(place: string, name: string, isKept = false) {
  const key = Symbol(name)
  const show = (fraction: number) =>
    useUploads.setState(({ uploads }) => ({
      uploads: new Map(uploads).set(key, { place, name, isKept, fraction }),
    }))
  show(0)
  return {
    progress: (fraction: number) => {
      if (useUploads.getState().uploads.has(key)) show(fraction)
    },
    end: () =>
      useUploads.setState(({ uploads }) => ({
        uploads: new Map([...uploads].filter(([other]) => other !== key)),
      })),
  }
}

// They never go out as somebody else, and the user has pressed "Send".
followSession({
  end() {
    const left = [...useUploads.getState().uploads.values()]
    useUploads.setState({ uploads: new Map() })
    if (left.some(({ isKept }) => !isKept)) toast(t('chat.uploadFailed'))
  },
})
