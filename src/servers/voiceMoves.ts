import { askService } from '@/core/service/askService'
import { codeKey, MOVE_ERRORS } from '@/i18n/codeTexts'
import { t } from '@/i18n/text'
import { sessionToast } from '@/ui/toast/sessionToast'

async function tell(answer: Promise<{ ok?: boolean; error?: string }>, done: string): Promise<void> {
  const toast = sessionToast()
  const { ok, error } = await answer
  toast(ok ? done : t(codeKey(MOVE_ERRORS, error, 'srv.manage.moveErr')))
}

/** Takes somebody from one voice channel to another. */
export const moveInVoice = (userId: number, fromChannelId: number, toChannelId: number): void =>
  void tell(
    askService('channel:call:move', { userId, fromChannelId, toChannelId }),
    t('srv.manage.movedPerson'),
  )

export const disconnectFromVoice = (userId: number, channelId: number): void =>
  void tell(askService('channel:call:disconnect', { userId, channelId }), t('srv.manage.disconnected'))
