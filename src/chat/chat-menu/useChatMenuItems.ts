import { muteMenuItem } from '@/alerts/muteMenuItem'
import type { ChatPartner } from '@/core/protocol'
import { isolate } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import type { Conversation } from '@/messaging/messages/records'
import { muteHint } from '@/messaging/muteRules'
import { unblockUser, useIsBlocked } from '@/messaging/people/blocked'
import { canReportUser } from '@/reports/abuseReportRules'
import { openUserReport } from '@/reports/reportOpeners'
import { menuIcon } from '@/ui/popover/menuIcon'
import type { PopoverItem } from '@/ui/popover/popoverTypes'
import { tellOutcome } from '@/ui/toast/tellOutcome'
import { chatMuteLabels, chatMuteOptions, goneKind, otherPerson } from './chatMenuRules'
import type { MenuRequests } from './useMenuRequests'

function muteItem(row: Conversation): PopoverItem | null {
  const labels = chatMuteLabels(row)
  if (!labels) return null
  const { id, mutedUntil } = row
  return {
    ...muteMenuItem({
      mutedUntil,
      hint: muteHint(mutedUntil),
      labels,
      choices: chatMuteOptions(),
      mute: (minutes) =>
        void tellOutcome(useChat.getState().muteConversation(id, minutes), { failed: t('common.error') }),
    }),
    lines: 1,
  }
}

interface PersonInMenu {
  person: ChatPartner
  name: string
  isBlocked: boolean
  myId: number | undefined
}

function personItems({ person, name, isBlocked, myId }: PersonInMenu, { ask }: MenuRequests): PopoverItem[] {
  const { id, username } = person
  const block: PopoverItem = isBlocked
    ? {
        key: 'unblock',
        label: t('block.unblock'),
        icon: menuIcon('done'),
        onPress: () =>
          void tellOutcome(unblockUser(id), {
            done: t('block.unblocked', { name: isolate(name) }),
            failed: t('block.failed'),
          }),
      }
    : {
        key: 'block',
        label: t('block.block'),
        icon: menuIcon('block'),
        danger: true,
        onPress: () => ask({ blocking: { id, name, username } }),
      }
  if (!canReportUser(person, myId)) return [block]
  const report: PopoverItem = {
    key: 'report',
    label: t('abuse.title'),
    icon: menuIcon('flag'),
    danger: true,
    onPress: () => openUserReport({ id, displayName: name, username }),
  }
  return [block, report]
}

const GONE_ITEMS = {
  leave: { key: 'leave', text: 'info.leaveGroup', icon: menuIcon('logout') },
  deleteGroup: { key: 'delete', text: 'group.delete', icon: menuIcon('trash') },
  delete: { key: 'delete', text: 'chats.deleteChat', icon: menuIcon('trash') },
} as const

export function useChatMenuItems(row: Conversation | null, requests: MenuRequests): PopoverItem[] {
  const person = row && otherPerson(row)
  const isBlocked = useIsBlocked(person?.id)
  const myId = useChat((state) => state.user?.id)
  if (!row) return []

  const items: PopoverItem[] = []
  const mute = muteItem(row)
  if (mute) items.push(mute)
  items.push({
    key: 'clear',
    label: t('chats.clearHistory'),
    icon: menuIcon('eraser'),
    danger: true,
    onPress: () => requests.ask({ clearing: row }),
  })
  if (person) {
    const name = row.name || person.displayName || person.username
    items.push(...personItems({ person, name, isBlocked, myId }, requests))
  }
  const kind = goneKind(row)
  if (kind) {
    const { key, text, icon: goneIcon } = GONE_ITEMS[kind]
    const onPress = () => requests.ask({ leaving: { conv: row, kind } })
    items.push({ key, label: t(text), icon: goneIcon, danger: true, onPress })
  }
  return items
}
