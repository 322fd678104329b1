import type { Server } from '@/core/protocol'
import { apiErrorText } from '@/core/service/serverErrorText'
import { INVITE_ERRORS } from '@/i18n/codeTexts'
import { t } from '@/i18n/text'
import { useChannels } from '@/messaging/channels/channelsStore'
import { FormField } from '@/ui/fields/FormField'
import { FormDialog } from '@/ui/layers/FormDialog'
import { useEmptyForm } from '@/ui/layers/useEmptyForm'
import { parseInviteCode } from './inviteCode'
import { tellJoined } from './tellJoined'

/** A whole link may be pasted. */
const TEXT_MAX = 200
const EMPTY = { typed: '' }

interface JoinServerDialogProps {
  visible: boolean
  onClose: () => void
  onDone: (server: Server) => void
}

export function JoinServerDialog({ visible, onClose, onDone }: JoinServerDialogProps) {
  const { fields, edit, setError, send, dialog } = useEmptyForm(EMPTY, onClose)
  const { typed } = fields

  const join = async () => {
    const code = parseInviteCode(typed)
    if (!code) return setError(t('srv.linkInvalid'))
    const sent = await send(
      () => useChannels.getState().joinServer(code),
      (failure) => apiErrorText(failure, t('srv.joinFailed'), INVITE_ERRORS),
    )
    if (!sent) return
    tellJoined(sent.answer)
    if (sent.isOpen) onDone(sent.answer)
  }

  return (
    <FormDialog
      {...dialog}
      visible={visible}
      title={t('srv.joinByCode')}
      submitLabel={t('srv.join')}
      canSubmit={typed.trim() !== ''}
      onSubmit={() => void join()}
    >
      <FormField
        label={t('srv.inviteCode')}
        placeholder="ABCD1234"
        value={typed}
        onChangeText={(typed) => edit({ typed })}
        maxLength={TEXT_MAX}
        autoCapitalize="characters"
        autoCorrect={false}
        autoFocus
        submits
      />
    </FormDialog>
  )
}
