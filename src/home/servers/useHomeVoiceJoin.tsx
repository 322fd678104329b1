import { type ReactElement, useState } from 'react'
import { openCallScreen } from '@/call-ui/ring/answer'
import { useCall, voiceChannelOf } from '@/calls/callStore'
import type { Server } from '@/core/protocol'
import { isolate } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { ConfirmDialog } from '@/ui/layers/ConfirmDialog'
import { toast } from '@/ui/toast/toast'
import { useLatest } from '@/ui/useLatest'
import { useNewest } from '@/ui/useNewest'

interface Target {
  serverId: number
  id: number
  name: string
}

interface HomeVoiceJoin {
  /** `connect`: whether the user may, where that is known. */
  join: (server: Server, channel: { id: number; name: string }, connect: boolean | null) => void
  /** The channel that is being joined. */
  busyId: number | null
  /** To be placed in the screen. */
  dialog: ReactElement
}

const isCallOf = (channelId: number) => voiceChannelOf(useCall.getState()) === channelId

/** Joins a voice channel straight from the list. Another call is only left after asking. */
export function useHomeVoiceJoin(): HomeVoiceJoin {
  const [busyId, setBusyId] = useState<number | null>(null)
  const [asking, setAsking] = useState<{ target: Target; title: string } | null>(null)
  const askAnew = useNewest()

  const start = async (target: Target) => {
    const isWanted = askAnew()
    setBusyId(target.id)
    const joined = await useCall
      .getState()
      .joinChannel(target)
      .catch(() => false)
    if (!isWanted()) return
    setBusyId(null)
    if (joined && isCallOf(target.id)) openCallScreen()
  }

  const join = useLatest<Parameters<HomeVoiceJoin['join']>, void>((server, { id, name }, connect) => {
    if (busyId !== null) return
    if (isCallOf(id)) return openCallScreen()
    if (connect === false) return toast(t('srv.noConnect'))
    const { call } = useCall.getState()
    const target = { serverId: server.id, id, name }
    if (call && call.scope !== 'channel') setAsking({ target, title: call.title })
    else void start(target)
  })

  const dialog = (
    <ConfirmDialog
      visible={asking !== null}
      title={t('srv.switchTitle')}
      message={t('srv.switchMsg', { name: isolate(asking?.title), channel: isolate(asking?.target.name) })}
      confirmLabel={t('srv.switchConfirm')}
      onCancel={() => setAsking(null)}
      onConfirm={() => {
        setAsking(null)
        if (asking) void start(asking.target)
      }}
    />
  )
  return { join, busyId, dialog }
}
