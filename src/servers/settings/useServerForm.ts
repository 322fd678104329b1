import { useState } from 'react'
import type { ServerDetail } from '@/core/protocol'
import { api } from '@/core/service/api'
import { SERVER_ERRORS } from '@/i18n/codeTexts'
import { t } from '@/i18n/text'
import { useChannels } from '@/messaging/channels/channelsStore'
import { tellFailure } from '@/ui/toast/tellFailure'
import { toast } from '@/ui/toast/toast'
import { useBusy } from '@/ui/useBusy'

/** What the user typed; null where nothing was typed, which shows what the server has. */
interface Typed {
  name: string | null
  description: string | null
}

const NOTHING: Typed = { name: null, description: null }

/** The name and description of a server, as stored or as they are being changed. */
export function useServerForm(serverId: number, detail: ServerDetail | undefined) {
  const [typed, setTyped] = useState(NOTHING)
  const { busy: saving, run } = useBusy()
  const name = typed.name ?? detail?.name ?? ''
  const description = typed.description ?? detail?.description ?? ''
  const isChanged =
    detail !== undefined && (name.trim() !== detail.name || description.trim() !== (detail.description ?? ''))

  const save = () =>
    run(async () => {
      if (!detail) return
      if (!name.trim()) return toast(t('srv.manage.nameEmpty'))
      const { loadServer, loadServers } = useChannels.getState()
      try {
        // Both go out together, and somebody else may have changed the one left alone here.
        await loadServer(serverId, { quiet: true })
        const latest = useChannels.getState().details[serverId] ?? detail
        await api.editServer(serverId, {
          name: (typed.name ?? latest.name).trim(),
          description: (typed.description ?? latest.description ?? '').trim() || null,
        })
        const saved = await loadServer(serverId, { quiet: true })
        void loadServers()
        // Without the new record the fields would go back to the old one.
        if (saved) setTyped(NOTHING)
        toast(t('srv.manage.saved'), '✅')
      } catch (failure) {
        tellFailure(failure, t('srv.manage.saveFailed'), { codes: SERVER_ERRORS })
      }
    })

  const type = (change: Partial<Typed>) => setTyped((now) => ({ ...now, ...change }))
  return { name, description, isChanged, saving, type, save }
}
