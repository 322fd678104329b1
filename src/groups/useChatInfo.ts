import { useCallback, useEffect, useRef, useState } from 'react'
import { api } from '@/core/api'
import type { ChatInfo } from '@/core/protocol'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { toast } from '@/ui/toast'
import { useNewest } from '@/ui/useNewest'
import { readChatInfo } from './chatInfoRules'

export interface HeldInfo {
  /** null until it has come. */
  info: ChatInfo | null
  reload: () => Promise<void>
  /** For what the service has taken already. */
  edit: (fields: Partial<ChatInfo>) => void
}

/** The details of a chat, as long as a screen shows them. */
export function useChatInfo(id: number): HeldInfo {
  const [info, setInfo] = useState<ChatInfo | null>(null)
  const ask = useNewest()

  const reload = useCallback(async () => {
    const isWanted = ask()
    const loaded = await api.chatInfo(id).catch(() => null)
    // An older answer would bring back a member who was removed since.
    if (!isWanted()) return
    if (loaded) setInfo(readChatInfo(loaded))
    else toast(t('info.loadFailed'))
  }, [id, ask])

  useEffect(() => {
    // The screen itself comes first.
    const timer = setTimeout(reload, 0)
    return () => clearTimeout(timer)
  }, [reload])

  const edit = useCallback(
    (fields: Partial<ChatInfo>) => setInfo((held) => held && { ...held, ...fields }),
    [],
  )
  useNewAbout(id, edit)
  return { info, reload, edit }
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
