import { t, tp } from '@/i18n/text'
import type { Message } from '@/messaging/messages/records'
import { ConfirmDialog } from '@/ui/layers/ConfirmDialog'
import { deleteConfirm } from './messageMenuRules'

export interface DeleteRequest {
  list: Message[]
  /** Selected messages of others, which stay. */
  someNotOwn: boolean
  fromSelection: boolean
}

interface DeleteDialogProps {
  request: DeleteRequest | null
  onConfirm: () => void
  onCancel: () => void
}

function wordsFor({ list, ...request }: DeleteRequest) {
  const count = list.length
  const { many, onlyOwnNote } = deleteConfirm({ count, ...request })
  if (!many) return { title: t('chat.deleteTitle'), message: t('chat.deleteBody') }
  const body = tp('chat.deleteManyBody', count)
  return {
    title: tp('chat.deleteManyTitle', count),
    message: onlyOwnNote ? `${body}\n${t('chat.deleteOnlyOwn')}` : body,
  }
}

export function DeleteDialog({ request, onConfirm, onCancel }: DeleteDialogProps) {
  const words = request ? wordsFor(request) : { title: '' }
  return (
    <ConfirmDialog
      visible={request !== null}
      {...words}
      danger
      confirmLabel={t('common.delete')}
      onConfirm={onConfirm}
      onCancel={onCancel}
    />
  )
}
