import { type ReactElement, useCallback, useState } from 'react'
import type { ServerDetail, ServerMember } from '@/core/protocol'
import { useChat } from '@/messaging/chats/chatStore'
import type { PopoverItem } from '@/ui/popover/popoverTypes'
import { memberModItems } from './memberModItems'
import { RolesSheet } from './RolesSheet'

interface MemberModeration {
  /** As things stand at the moment of the call. */
  itemsFor: (member: ServerMember) => PopoverItem[]
  /** To be placed in the screen. */
  dialogs: ReactElement
}

export function useMemberModeration(
  serverId: number,
  detail: ServerDetail | undefined,
  onChanged: () => void,
): MemberModeration {
  const myId = useChat(({ user }) => user?.id)
  const [member, openRoles] = useState<ServerMember | null>(null)
  const itemsFor = useCallback(
    (one: ServerMember) => memberModItems({ serverId, detail, myId, onChanged, openRoles }, one),
    [serverId, detail, myId, onChanged],
  )
  const dialogs = (
    <RolesSheet {...{ serverId, detail, member, myId, onChanged }} onClose={() => openRoles(null)} />
  )
  return { itemsFor, dialogs }
}
