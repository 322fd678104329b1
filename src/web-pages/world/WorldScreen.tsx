import { useEffect, useRef, useState } from 'react'
import { SPEAKING_LEVEL } from '@/calls/callMedia'
import { useCall } from '@/calls/callStore'
import { isolate } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { useChannels } from '@/messaging/channels/channelsStore'
import { useChat } from '@/messaging/chats/chatStore'
import { links } from '@/platform/otherApps/links'
import { goHome } from '@/ui/homeTab'
import { Icon } from '@/ui/Icon'
import { ConfirmDialog } from '@/ui/layers/ConfirmDialog'
import { useRotation } from '@/ui/motion/rotation'
import { toast } from '@/ui/toast/toast'
import { useLatest } from '@/ui/useLatest'
import type { VoiceRequest } from '../pageMessageRules'
import { useWebPage } from '../useWebPage'
import { WebPageStage } from '../WebPageStage'
import { WORLD_FIRE } from '../worldAccess'
import { classifyWorldUrl, worldBootBaseUrl, worldBootHtml, worldPageScript, worldPath } from './worldRules'
import { type VoiceAction, voiceJs, voiceKey, worldVoiceAct, worldVoiceState } from './worldVoiceRules'

const SCRIPT = worldPageScript()
const PUSH_EVERY_MS = 150

/** Names by id; nothing while the server's details are not there. */
function voiceChannelsOf(serverId: number): Map<number, string> | undefined {
  const channels = useChannels.getState().details[serverId]?.channels
  return (
    channels && new Map(channels.filter(({ type }) => type === 'voice').map(({ id, name }) => [id, name]))
  )
}

/** The world of a server, or the room of a conversation, whose id is negative. */
export function WorldScreen({ id }: { id?: string }) {
  const worldId = Math.trunc(Number(id)) || 0
  const [ask, setAsk] = useState<(VoiceAction & { do: 'ask' }) | null>(null)
  const pushed = useRef('')

  const page = useWebPage({
    makeSource: (session) => {
      const html = worldId ? worldBootHtml({ ...session, path: worldPath(worldId) }) : null
      return html === null ? null : { html, baseUrl: worldBootBaseUrl() }
    },
    classify: (url) => classifyWorldUrl(url),
    openAddress: (url) => {
      const to = classifyWorldUrl(url)
      if (to.kind === 'app') page.close()
      else if (to.kind === 'external') links.open(to.url).catch(() => {})
    },
    onMessage: (message) => {
      if (message.type === 'leave') page.close()
      else if (message.type === 'voice') answerVoice(message)
      else if (message.type === 'note' && message.text) toast(message.text)
    },
    goHome: () => goHome('channels'),
  })

  const push = useLatest((isForced: boolean) => {
    const state = worldVoiceState(useCall.getState(), useChat.getState().user?.id, SPEAKING_LEVEL, worldId)
    const key = voiceKey(state)
    if (!isForced && key === pushed.current) return
    pushed.current = key
    page.run(voiceJs(state))
  })

  async function join(channelId: number, name: string): Promise<void> {
    await useCall.getState().joinChannel({ id: channelId, name, serverId: worldId })
    push(true)
  }

  function answerVoice(request: VoiceRequest): void {
    const calls = useCall.getState()
    const action = worldVoiceAct(request, calls, worldId, worldId > 0 ? voiceChannelsOf(worldId) : undefined)
    if (action.do === 'nothing') return
    if (action.do === 'ask') setAsk(action)
    else if (action.do === 'join') void join(action.channelId, action.name)
    else {
      if (action.do === 'leave') calls.hangUp()
      if (action.do === 'mute') calls.toggleMute()
      if (action.do === 'deafen') calls.toggleDeafen()
      push(true)
    }
  }

  const isReady = page.status === 'ready'
  useEffect(() => {
    if (!isReady) return
    push(true)
    let timer: ReturnType<typeof setTimeout> | undefined
    const stop = useCall.subscribe(() => {
      timer ??= setTimeout(() => {
        timer = undefined
        push(false)
      }, PUSH_EVERY_MS)
    })
    return () => {
      stop()
      clearTimeout(timer)
    }
  }, [isReady, push])

  useRotation(page.isFocused && isReady, 'world')

  return (
    <>
      <WebPageStage
        page={page}
        icon={<Icon name="flame" size={30} color={WORLD_FIRE} />}
        title={t('world.entry')}
        script={SCRIPT}
        autoplay
      />
      <ConfirmDialog
        visible={ask !== null}
        title={t('srv.switchTitle')}
        message={t('srv.switchMsg', { name: isolate(ask?.callTitle), channel: isolate(ask?.name) })}
        confirmLabel={t('srv.switchConfirm')}
        onCancel={() => setAsk(null)}
        onConfirm={() => {
          setAsk(null)
          if (ask) void join(ask.channelId, ask.name)
        }}
      />
    </>
  )
}
