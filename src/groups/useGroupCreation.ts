import { router } from 'expo-router'
import { useCallback, useState } from 'react'
import { later } from '@/core/later'
import { api } from '@/core/service/api'
import { makeOnce } from '@/core/service/makeOnce'
import { sessionGuard } from '@/core/session/sessionGuard'
import { t } from '@/i18n/text'
import { readConversations } from '@/messaging/chats/chatRecords'
import { useChat } from '@/messaging/chats/chatStore'
import { tellFailure } from '@/ui/toast/tellFailure'
import { toast } from '@/ui/toast/toast'
import { useBusy } from '@/ui/useBusy'
import { useWhenInFront } from '@/ui/useWhenInFront'

interface MadeGroup {
  id: string
  name: string
  /** Nobody is in it yet but the user: there is the link to invite others. */
  isEmpty: boolean
}

/** Makes a group and opens it, when a call or another screen covers this one only once the user is back. */
export function useGroupCreation(typedName: string, memberIds: readonly number[]) {
  const { busy, run } = useBusy()
  const [made, setMade] = useState<MadeGroup | null>(null)
  const open = useCallback(() => {
    if (!made) return
    const { id, name, isEmpty } = made
    router.replace({ pathname: '/chat/[id]', params: { id, name } })
    // Opened together, a browser's back would lead from the second to this screen, past the chat.
    if (isEmpty) later(0, () => router.push({ pathname: '/chat-info/[id]', params: { id, invite: '1' } }))
  }, [made])
  useWhenInFront(made !== null, open)

  async function make(name: string): Promise<boolean> {
    const isCurrent = sessionGuard()
    const { conversations, fetchConversations } = useChat.getState()
    const answer = await makeOnce(`group ${name} of ${memberIds.join()}`, {
      ask: () => api.createGroup(name, [...memberIds]),
      isAlike: (row) => row.isOwner && row.name === name,
      held: conversations,
      look: () => api.conversations().then(readConversations),
    }).catch((failure: unknown) => tellFailure(failure, t('group.createFailed')))
    if (!answer) return false
    // From here on the group is there, whatever else fails.
    await fetchConversations().catch(() => {})
    if (!isCurrent()) return true

    const isFound = 'id' in answer
    const skipped = isFound ? 0 : (answer.skipped?.length ?? 0)
    if (skipped > 0) toast(t('group.someSkipped', { n: skipped }), 'ℹ️')
    else toast(t('group.created'), '✅')
    setMade({
      id: String(isFound ? answer.id : answer.conversationId),
      name,
      isEmpty: skipped >= memberIds.length,
    })
    return true
  }

  const create = () => {
    const name = typedName.trim()
    if (name) void run(() => make(name))
    else toast(t('group.nameRequired'))
  }
  return { busy, create }
}
