import { LIMITS, type Server } from '@/core/protocol'
import { apiErrorText } from '@/core/service/serverErrorText'
import { SERVER_ERRORS } from '@/i18n/codeTexts'
import { t } from '@/i18n/text'
import { useChannels } from '@/messaging/channels/channelsStore'
import { FormField } from '@/ui/fields/FormField'
import { FormDialog } from '@/ui/layers/FormDialog'
import { useEmptyForm } from '@/ui/layers/useEmptyForm'
import { toast } from '@/ui/toast/toast'

const DESCRIPTION_MAX = 500
const EMPTY = { name: '', description: '' }

interface ServerDialogProps {
  visible: boolean
  onClose: () => void
  onDone: (server: Server) => void
}

export function CreateServerDialog({ visible, onClose, onDone }: ServerDialogProps) {
  const { fields, edit, send, dialog } = useEmptyForm(EMPTY, onClose)
  const { name, description } = fields

  const create = async () => {
    const sent = await send(
      () => useChannels.getState().createServer(name.trim(), description.trim() || undefined),
      (failure) => apiErrorText(failure, t('srv.createFailed'), SERVER_ERRORS),
    )
    if (!sent) return
    toast(t('srv.created'), '✅')
    if (sent.isOpen) onDone(sent.answer)
  }

  return (
    <FormDialog
      {...dialog}
      visible={visible}
      title={t('srv.createServer')}
      submitLabel={t('srv.createBtn')}
      canSubmit={name.trim() !== ''}
      onSubmit={() => void create()}
    >
      <FormField
        label={t('srv.serverName')}
        placeholder={t('srv.namePh')}
        value={name}
        onChangeText={(name) => edit({ name })}
        maxLength={LIMITS.serverName}
        autoFocus
      />
      <FormField
        label={t('srv.description')}
        placeholder={t('srv.descriptionPh')}
        value={description}
        onChangeText={(description) => edit({ description })}
        maxLength={DESCRIPTION_MAX}
        multiline
      />
    </FormDialog>
  )
}
