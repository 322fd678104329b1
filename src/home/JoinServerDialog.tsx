import { useState } from 'react'
import type { Server } from '@/core/protocol'
import { apiErrorText } from '@/core/serverErrorText'
import { INVITE_ERRORS } from '@/i18n/codeTexts'
import { t } from '@/i18n/text'
import { useChannels } from '@/messaging/channels/channelsStore'
import { FormDialog, FormField } from '@/ui/layers/FormDialog'
import { useFormRequest } from '@/ui/layers/useFormRequest'
import { parseInviteCode } from './homeServerRules'
import { tellJoined } from './tellJoined'

/** A whole link may be pasted. */
const TEXT_MAX = 200

interface JoinServerDialogProps {
  visible: boolean
  onClose: () => void
  onDone: (server: Server) => void
}

export function JoinServerDialog({ visible, onClose, onDone }: JoinServerDialogProps) {
  const request = useFormRequest()
  const [typed, setTyped] = useState('')
  const clear = () => {
    request.reset()
    setTyped('')
  }

  const submit = async () => {
    const code = parseInviteCode(typed)
    if (!code) return request.setError(t('srv.linkInvalid'))
    const sent = await request.send(
      () => useChannels.getState().joinServer(code),
      (failure) => apiErrorText(failure, t('srv.joinFailed'), INVITE_ERRORS),
    )
    if (!sent) return
    tellJoined(sent.answer)
    if (!sent.isOpen) return
    clear()
    onDone(sent.answer)
  }

  return (
    <FormDialog
      visible={visible}
      title={t('srv.joinByCode')}
      submitLabel={t('srv.join')}
      error={request.error}
      submitting={request.submitting}
      canSubmit={typed.trim() !== ''}
      onSubmit={() => void submit()}
      onClose={() => {
        clear()
        onClose()
      }}
    >
      <FormField
        label={t('srv.inviteCode')}
        placeholder="ABCD1234"
        value={typed}
        onChangeText={(text) => {
          request.setError(null)
          setTyped(text)
        }}
        maxLength={TEXT_MAX}
        autoCapitalize="characters"
        autoCorrect={false}
        autoFocus
      />
    </FormDialog>
  )
}
