import { useCallback, useEffect, useRef, useState } from 'react'
import type { ChatInfo } from '@/core/protocol'
import { remembered } from '@/core/remembered'
import { api } from '@/core/service/api'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { toast } from '@/ui/toast/toast'
import { useNewest } from '@/ui/useNewest'
import { infoFromRow, readChatInfo } from './chatInfoRules'

interface Held {
  /** Until they have come, what the chats list knows; null when that is nothing. */
  info: ChatInfo | null
  state: 'loading' | 'failed' | 'loaded'
}

export interface HeldInfo extends Held {
  reload: () => Promise<void>
  /** For what the service has taken already. */
  edit: (fields: Partial<ChatInfo>) => void
}

const chatInfo = remembered(async (id: number) => readChatInfo(await api.chatInfo(id)))

function heldSoFar(id: number): Held {
  const info = chatInfo.last(id)
  if (info) return { info, state: 'loaded' }
  const { conversations, user } = useChat.getState()
  const row = conversations.find((one) => one.id === id)
  return { info: row && user ? infoFromRow(row, user) : null, state: 'loading' }
}

/** The details of a chat, as long as a screen shows them. */
export function useChatInfo(id: number): HeldInfo {
  const [held, setHeld] = useState(() => heldSoFar(id))
  const ask = useNewest()

  const reload = useCallback(async () => {
    const isWanted = ask()
    setHeld((old) => (old.state === 'failed' ? { ...old, state: 'loading' } : old))
    const loaded = await chatInfo.ask(id).catch(() => null)
    // An older answer would bring back a member who was removed since.
    if (!isWanted()) return
    if (loaded) return setHeld({ info: loaded, state: 'loaded' })
    toast(t('info.loadFailed'))
    setHeld((old) => (old.state === 'loading' ? { ...old, state: 'failed' } : old))
  }, [id, ask])

  useEffect(() => {
    // The screen itself comes first.
    const timer = setTimeout(reload, 0)
    return () => clearTimeout(timer)
  }, [reload])

  const { info, state } = held
  useEffect(() => {
    if (info && state === 'loaded') chatInfo.keep(info, id)
  }, [id, info, state])

  const edit = useCallback(
    (fields: Partial<ChatInfo>) =>
      setHeld((old) => ({ ...old, info: old.info && { ...old.info, ...fields } })),
    [],
  )
  useNewAbout(id, edit)
  return { info, state, reload, edit }
}

/** Others change a group's description too, and the chats list hears of it. */
function useNewAbout(id: number, edit: HeldInfo['edit']): void {
  const about = useChat(({ conversations }) => conversations.find((row) => row.id === id)?.description)
  const last = useRef(about)
  useEffect(() => {
    if (about === last.current) return
    last.current = about
    if (about !== undefined) edit({ description: about || null })
  }, [about, edit])
}
