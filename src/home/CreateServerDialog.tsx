import { useState } from 'react'
import { LIMITS, type Server } from '@/core/protocol'
import { apiErrorText } from '@/core/serverErrorText'
import { SERVER_ERRORS } from '@/i18n/codeTexts'
import { t } from '@/i18n/text'
import { useChannels } from '@/messaging/channels/channelsStore'
import { FormDialog, FormField } from '@/ui/layers/FormDialog'
import { useFormRequest } from '@/ui/layers/useFormRequest'
import { toast } from '@/ui/toast'

const DESCRIPTION_MAX = 500

interface ServerDialogProps {
  visible: boolean
  onClose: () => void
  onDone: (server: Server) => void
}

export function CreateServerDialog({ visible, onClose, onDone }: ServerDialogProps) {
  const request = useFormRequest()
  const [name, setName] = useState('')
  const [description, setDescription] = useState('')
  const clear = () => {
    request.reset()
    setName('')
    setDescription('')
  }
  const edit = (set: (text: string) => void) => (text: string) => {
    request.setError(null)
    set(text)
  }

  const submit = async () => {
    const { createServer } = useChannels.getState()
    const sent = await request.send(
      () => createServer(name.trim(), description.trim() || undefined),
      (failure) => apiErrorText(failure, t('srv.createFailed'), SERVER_ERRORS),
    )
    if (!sent) return
    toast(t('srv.created'), '✅')
    if (!sent.isOpen) return
    clear()
    onDone(sent.answer)
  }

  return (
    <FormDialog
      visible={visible}
      title={t('srv.createServer')}
      submitLabel={t('srv.createBtn')}
      error={request.error}
      submitting={request.submitting}
      canSubmit={name.trim() !== ''}
      onSubmit={() => void submit()}
      onClose={() => {
        clear()
        onClose()
      }}
    >
      <FormField
        label={t('srv.serverName')}
        placeholder={t('srv.namePh')}
        value={name}
        onChangeText={edit(setName)}
        maxLength={LIMITS.serverName}
        autoFocus
      />
      <FormField
        label={t('srv.description')}
        placeholder={t('srv.descriptionPh')}
        value={description}
        onChangeText={edit(setDescription)}
        maxLength={DESCRIPTION_MAX}
        multiline
      />
    </FormDialog>
  )
}
