import { router } from 'expo-router'
import { useBusy } from '@/auth/useBusy'
import { api } from '@/core/api'
import { apiErrorText } from '@/core/serverErrorText'
import { sessionGuard } from '@/core/sessionGuard'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { toast } from '@/ui/toast'
import { useInFront } from '@/ui/useInFront'

/** Makes a group and opens it. */
export function useGroupCreation(typedName: string, memberIds: readonly number[]) {
  const isInFront = useInFront()
  const { busy, run } = useBusy()

  async function make(name: string): Promise<boolean> {
    const isCurrent = sessionGuard()
    const made = await api.createGroup(name, [...memberIds]).catch((failure: unknown) => {
      if (isCurrent()) toast(apiErrorText(failure, t('group.createFailed')))
    })
    if (!made) return false
    if (!isCurrent()) return true
    // From here on the group is there, whatever else fails.
    await useChat
      .getState()
      .fetchConversations()
      .catch(() => {})
    if (!isCurrent()) return true

    const skipped = made.skipped?.length ?? 0
    if (skipped > 0) toast(t('group.someSkipped', { n: skipped }), 'ℹ️')
    else toast(t('group.created'), '✅')
    if (!isInFront()) return true
    const id = String(made.conversationId)
    router.replace({ pathname: '/chat/[id]', params: { id, name } })
    // Nobody is in it yet but the user: there is the link to invite others.
    if (skipped >= memberIds.length) router.push({ pathname: '/chat-info/[id]', params: { id, invite: '1' } })
    return true
  }

  const create = () => {
    const name = typedName.trim()
    if (name) void run(() => make(name))
    else toast(t('group.nameRequired'))
  }
  return { busy, create }
}
