import { useState } from 'react'
import { useName } from '@/core/displayNames'
import type { ChatMember } from '@/core/protocol'
import { api } from '@/core/service/api'
import { isolate } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { ConfirmDialog } from '@/ui/layers/ConfirmDialog'
import { DangerCheckbox } from '@/ui/layers/DangerCheckbox'
import { tellOutcome } from '@/ui/toast/tellOutcome'

interface RemoveMemberDialogProps {
  conversationId: number
  /** Opens the dialog while given. */
  member: ChatMember | null
  onClose: () => void
  onRemoved: () => void
}

/** Puts somebody out of a group, for good if the owner wants. */
export function RemoveMemberDialog(props: RemoveMemberDialogProps) {
  const { conversationId, member, onClose, onRemoved } = props
  const [bans, setBans] = useState(false)
  const [asked, setAsked] = useState(member)
  if (member !== asked) {
    setAsked(member)
    if (member) setBans(false)
  }
  const name = useName(member?.id, member?.displayName || member?.username || '')

  const remove = async () => {
    onClose()
    if (!member) return
    const request = bans ? api.removeMemberBan : api.removeMember
    const isDone = await tellOutcome(request(conversationId, member.id), {
      done: t(bans ? 'group.bannedToast' : 'group.removedToast'),
      failed: t('info.removeFailed'),
    })
    if (isDone) onRemoved()
  }
  return (
    <ConfirmDialog
      visible={member !== null}
      danger
      title={t('info.removeMember')}
      message={t('info.removeBody', { name: isolate(name) })}
      confirmLabel={t('common.delete')}
      onConfirm={() => void remove()}
      onCancel={onClose}
    >
      <DangerCheckbox
        label={t('group.banToo')}
        hint={t('group.banHint')}
        checked={bans}
        onToggle={() => setBans(!bans)}
      />
    </ConfirmDialog>
  )
}
