import { useState } from 'react'
import { api } from '@/core/api'
import { apiErrorText } from '@/core/serverErrorText'
import { sessionGuard } from '@/core/sessionGuard'
import { SERVER_ERRORS } from '@/i18n/codeTexts'
import { t } from '@/i18n/text'
import { uploadFile } from '@/media/files/uploads'
import { useChannels } from '@/messaging/channels/channelsStore'
import { mediaPicker } from '@/platform/mediaPicker'
import { toast } from '@/ui/toast'

const QUALITY = 0.9

interface ServerPicture {
  busy: boolean
  pick: () => void
  remove: () => void
}

/** Changes a server's picture, one change at a time. */
export function useServerPicture(serverId: number): ServerPicture {
  const [busy, setBusy] = useState(false)

  const change = async (done: string, icon: string | undefined, choose: () => Promise<string | null>) => {
    const isCurrent = sessionGuard()
    try {
      const url = await choose()
      if (url === '' || !isCurrent()) return
      setBusy(true)
      await api.editServer(serverId, { icon: url })
      if (!isCurrent()) return
      const { loadServer, loadServers } = useChannels.getState()
      await loadServer(serverId, { quiet: true })
      void loadServers()
      if (isCurrent()) toast(done, icon)
    } catch (failure) {
      if (isCurrent()) toast(apiErrorText(failure, t('srv.manage.iconFailed'), SERVER_ERRORS))
    } finally {
      setBusy(false)
    }
  }

  /** '' when the user went back. */
  const upload = async () => {
    const picture = await mediaPicker.cut(QUALITY, [1, 1])
    if (!picture) return ''
    setBusy(true)
    const name = picture.name || `server-${Date.now()}.jpg`
    return (await uploadFile({ uri: picture.uri, name, mimeType: picture.mimeType || 'image/jpeg' })).url
  }

  return {
    busy,
    pick: () => {
      if (!busy) void change(t('srv.manage.iconChanged'), '✅', upload)
    },
    remove: () => {
      if (busy) return
      setBusy(true)
      void change(t('srv.manage.iconRemoved'), undefined, async () => null)
    },
  }
}
