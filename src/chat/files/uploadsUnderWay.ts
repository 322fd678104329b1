import { create } from 'zustand'
import { followSession } from '@/core/session/followSession'
import { t } from '@/i18n/text'
import { toast } from '@/ui/toast/toast'

/** What is going up just now. */
export interface UploadState {
  name: string
  fraction: number
}

/** By the place where they will be posted: a screen that opens again shows them again. */
const useUploads = create<{ uploads: ReadonlyMap<symbol, UploadState & { place: string }> }>()(() => ({
  uploads: new Map(),
}))

/** Of several it is the one that began last. */
export const useUpload = (place: string): UploadState | null =>
  useUploads(({ uploads }) => [...uploads.values()].findLast((upload) => upload.place === place) ?? null)

export const hasUploads = (): boolean => useUploads.getState().uploads.size > 0

export function beginUpload(place: string, name: string) {
  const key = Symbol(name)
  const show = (fraction: number) =>
    useUploads.setState(({ uploads }) => ({ uploads: new Map(uploads).set(key, { place, name, fraction }) }))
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
    if (useUploads.getState().uploads.size === 0) return
    useUploads.setState({ uploads: new Map() })
    toast(t('chat.uploadFailed'))
  },
})
