import { useState } from 'react'
import { isolate } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import type { Conversation } from '@/messaging/messages/records'
import { blockUser } from '@/messaging/people/blocked'
import { ConfirmDialog } from '@/ui/layers/ConfirmDialog'
import { DangerCheckbox } from '@/ui/layers/DangerCheckbox'
import { tellOutcome } from '@/ui/toast/tellOutcome'
import { canClearForEveryone, clearBodyKey, type GoneKind } from './chatMenuRules'
import type { GoneRequest, PersonToBlock } from './useMenuRequests'

interface BlockDialogProps {
  person: PersonToBlock | null
  onDone: () => void
}

export function BlockDialog({ person, onDone }: BlockDialogProps) {
  const name = isolate(person?.name)
  const blockNow = () => {
    onDone()
    if (!person) return
    const { id, username } = person
    void tellOutcome(blockUser({ id, username, displayName: person.name }), {
      done: t('block.blocked', { name }),
      failed: t('block.failed'),
    })
  }
  return (
    <ConfirmDialog
      visible={person !== null}
      title={t('block.ask', { name })}
      message={t('block.askBody')}
      confirmLabel={t('block.block')}
      danger
      onConfirm={blockNow}
      onCancel={onDone}
    />
  )
}

const GONE_TEXTS = {
  leave: {
    title: 'info.leaveGroup',
    body: 'info.leaveBody',
    confirm: 'info.leave',
    done: 'chats.leftGroup',
    failed: 'info.leaveFailed',
  },
  deleteGroup: {
    title: 'group.deleteTitle',
    body: 'group.deleteBody',
    confirm: 'common.delete',
    done: 'group.deleted',
    failed: 'group.deleteFailed',
  },
  delete: {
    title: 'chats.deleteChatTitle',
    body: 'chats.deleteChatBody',
    confirm: 'common.delete',
    done: 'chats.deleteChatDone',
    failed: 'chats.deleteChatFailed',
  },
} as const satisfies Record<GoneKind, object>

interface GoneDialogProps {
  request: GoneRequest | null
  onDone: () => void
  /** The chat is no longer the user's. */
  onGone?: () => void
}

export function GoneDialog({ request, onDone, onGone }: GoneDialogProps) {
  const texts = GONE_TEXTS[request?.kind ?? 'delete']
  const goneNow = async () => {
    onDone()
    if (!request) return
    const { leaveGroup, deleteConversation } = useChat.getState()
    const act = request.kind === 'leave' ? leaveGroup : deleteConversation
    const isGone = await tellOutcome(act(request.conv.id), { done: t(texts.done), failed: t(texts.failed) })
    if (isGone) onGone?.()
  }
  return (
    <ConfirmDialog
      visible={request !== null}
      title={t(texts.title)}
      message={t(texts.body, { name: isolate(request?.conv.name) })}
      confirmLabel={t(texts.confirm)}
      danger
      onConfirm={() => void goneNow()}
      onCancel={onDone}
    />
  )
}

interface ClearDialogProps {
  conv: Conversation | null
  onDone: () => void
}

export function ClearDialog({ conv, onDone }: ClearDialogProps) {
  const [ticked, setTicked] = useState(false)
  const [asked, setAsked] = useState(conv)
  if (conv !== asked) {
    setAsked(conv)
    setTicked(false)
  }

  const canAll = conv !== null && canClearForEveryone(conv)
  const forEveryone = canAll && ticked
  const name = isolate(conv?.name)
  const clearNow = () => {
    onDone()
    if (conv) void useChat.getState().clearHistory(conv.id, { forEveryone })
  }
  return (
    <ConfirmDialog
      visible={conv !== null}
      title={t('chats.clearTitle')}
      message={conv ? t(clearBodyKey(conv, forEveryone), { name }) : ''}
      confirmLabel={t('chats.clearConfirm')}
      danger
      onConfirm={clearNow}
      onCancel={onDone}
    >
      {canAll && (
        <DangerCheckbox
          label={conv.type === 'group' ? t('chats.clearForGroup') : t('chats.clearForPeer', { name })}
          checked={ticked}
          onToggle={() => setTicked(!ticked)}
        />
      )}
    </ConfirmDialog>
  )
}
