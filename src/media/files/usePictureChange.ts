import { useState } from 'react'
import { apiErrorText } from '@/core/service/serverErrorText'
import { sessionGuard } from '@/core/session/sessionGuard'
import type { CodeTexts } from '@/i18n/codeTexts'
import { toast } from '@/ui/toast/toast'
import { sendCut } from './sendCut'
import { uploadFile } from './uploads'

interface PictureOwner {
  /** Begins the names of files that have none. */
  kind: 'group' | 'server'
  /** null takes the picture away. */
  save: (url: string | null) => Promise<void>
  texts: { changed: string; removed: string; failed: string }
  /** What the service's codes mean here. */
  codes?: CodeTexts
}

interface PictureChange {
  busy: boolean
  pick: () => void
  remove: () => void
}

/** Changes the picture of a group or a server, one change at a time. */
export function usePictureChange({ kind, save, texts, codes }: PictureOwner): PictureChange {
  const [busy, setBusy] = useState(false)

  const change = async (choose: () => Promise<string | null | undefined>) => {
    const isCurrent = sessionGuard()
    try {
      const url = await choose()
      if (url === undefined || !isCurrent()) return
      setBusy(true)
      await save(url)
      if (url === null) toast(texts.removed)
      else toast(texts.changed, '✅')
    } catch (failure) {
      if (isCurrent()) toast(apiErrorText(failure, texts.failed, codes))
    } finally {
      setBusy(false)
    }
  }

  /** Nothing when the user went back. */
  const upload = async () => {
    const uploaded = await sendCut([1, 1], kind, (picture) => {
      setBusy(true)
      return uploadFile(picture)
    })
    return uploaded?.url
  }

  return {
    busy,
    pick: () => {
      if (!busy) void change(upload)
    },
    remove: () => {
      if (!busy) void change(async () => null)
    },
  }
}
