import { useState } from 'react'
import { LIMITS } from '@/core/protocol'
import { api } from '@/core/service/api'
import { apiErrorText } from '@/core/service/serverErrorText'
import { t } from '@/i18n/text'
import { FormField } from '@/ui/fields/FormField'
import { FormDialog } from '@/ui/layers/FormDialog'
import { useFormRequest } from '@/ui/layers/useFormRequest'
import { toast } from '@/ui/toast/toast'

interface RenameDialogProps {
  conversationId: number
  /** The name that the group has. */
  name: string
  visible: boolean
  onClose: () => void
  onRenamed: (name: string) => void
}

export function RenameDialog({ conversationId, name, visible, onClose, onRenamed }: RenameDialogProps) {
  const request = useFormRequest()
  const [typed, setTyped] = useState(name)
  const [wasVisible, setWasVisible] = useState(visible)
  if (visible !== wasVisible) {
    setWasVisible(visible)
    if (visible) setTyped(name)
  }
  const close = () => {
    request.reset()
    onClose()
  }

  const rename = async () => {
    const wanted = typed.trim()
    if (!wanted || wanted.length > LIMITS.groupName) return request.setError(t('group.nameInvalid'))
    const sent = await request.send(
      () => api.editGroup(conversationId, { name: wanted }),
      (failure) => apiErrorText(failure, t('group.renameFailed')),
    )
    if (!sent) return
    onRenamed(sent.answer.name || wanted)
    toast(t('group.renamed'), '✅')
    if (sent.isOpen) close()
  }

  return (
    <FormDialog
      visible={visible}
      title={t('group.rename')}
      submitLabel={t('group.renameBtn')}
      error={request.error}
      submitting={request.submitting}
      canSubmit={typed.trim() !== ''}
      onSubmit={() => void rename()}
      onClose={close}
    >
      <FormField
        value={typed}
        onChangeText={setTyped}
        placeholder={t('group.namePh')}
        accessibilityLabel={t('group.namePh')}
        maxLength={LIMITS.groupName}
        autoFocus
        submits
      />
    </FormDialog>
  )
}
