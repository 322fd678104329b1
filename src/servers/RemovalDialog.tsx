import { api } from '@/core/service/api'
import { SERVER_ERRORS } from '@/i18n/codeTexts'
import { isolate } from '@/i18n/direction'
import { t } from '@/i18n/text'
import { ConfirmDialog } from '@/ui/layers/ConfirmDialog'
import { tellOutcome } from '@/ui/toast/tellOutcome'

/** Somebody who is to be put out of a server. */
export interface Removal {
  kind: 'kick' | 'ban'
  userId: number
  name: string
}

const TEXTS = {
  kick: {
    title: 'srv.manage.kickTitle',
    body: 'srv.manage.kickBody',
    button: 'srv.manage.kickBtn',
    done: 'srv.manage.kicked',
    failed: 'srv.manage.kickFailed',
  },
  ban: {
    title: 'srv.manage.banTitle',
    body: 'srv.manage.banBody',
    button: 'srv.manage.banBtn',
    done: 'srv.manage.banned',
    failed: 'srv.manage.banFailed',
  },
} as const

interface RemovalDialogProps {
  serverId: number
  /** Opens the dialog while given. */
  removal: Removal | null
  onClose: () => void
  /** They are out. */
  onRemoved?: (userId: number) => void
}

export function RemovalDialog({ serverId, removal, onClose, onRemoved }: RemovalDialogProps) {
  const texts = TEXTS[removal?.kind ?? 'kick']
  const remove = async () => {
    onClose()
    if (!removal) return
    const { kind, userId } = removal
    const isDone = await tellOutcome(api.kickMember(serverId, userId, kind === 'ban'), {
      done: t(texts.done),
      failed: t(texts.failed),
      codes: SERVER_ERRORS,
    })
    if (isDone) onRemoved?.(userId)
  }
  return (
    <ConfirmDialog
      visible={removal !== null}
      danger
      title={t(texts.title, { name: isolate(removal?.name) })}
      message={t(texts.body)}
      confirmLabel={t(texts.button)}
      onConfirm={() => void remove()}
      onCancel={onClose}
    />
  )
}
