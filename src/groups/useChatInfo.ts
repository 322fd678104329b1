import { useCallback, useEffect, useRef, useState } from 'react'
import type { ChatInfo } from '@/core/protocol'
import { remembered } from '@/core/remembered'
import { api } from '@/core/service/api'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { toast } from '@/ui/toast/toast'
import { useRemembered } from '@/ui/useRemembered'
import { infoFromRow, readChatInfo } from './chatInfoRules'

export interface HeldInfo {
  /** Until the details have come, what the chats list knows; null when that is nothing. */
  info: ChatInfo | null
  state: 'loading' | 'failed' | 'loaded'
  reload: () => Promise<void>
  /** For what the service has taken already. */
  edit: (fields: Partial<ChatInfo>) => void
}

const chatInfo = remembered(async (id: number) => readChatInfo(await api.chatInfo(id)))

/** What the chats list knows. */
function listedInfo(id: number): ChatInfo | null {
  const { conversations, user } = useChat.getState()
  const row = conversations.find((one) => one.id === id)
  return row && user ? infoFromRow(row, user) : null
}

/** The details of a chat, as long as a screen shows them. */
export function useChatInfo(id: number): HeldInfo {
  const { answer, state, load, change } = useRemembered(chatInfo, id, () => toast(t('info.loadFailed')))
  const [listed] = useState(() => listedInfo(id))
  const edit = useCallback(
    (fields: Partial<ChatInfo>) => {
      change((info) => ({ ...info, ...fields }))
      void load()
    },
    [change, load],
  )
  useNewAbout(id, edit)
  useNewMembers(id, load)
  return { info: answer ?? listed, state, reload: load, edit }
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

/** They come and go while the screen is open: by an invite link, or one after another once many are added. */
function useNewMembers(id: number, reload: HeldInfo['reload']): void {
  const count = useChat(({ conversations }) => conversations.find((row) => row.id === id)?.memberCount)
  const last = useRef(count)
  useEffect(() => {
    if (count === last.current) return
    last.current = count
    if (count !== undefined) void reload()
  }, [count, reload])
}
