import type { OkAnswer } from '@/core/protocol'
import { type AppSocket, getSocket } from '@/core/service/socket'
import { isRecord } from '@/core/unknownValues'
import { codeKey, MOVE_ERRORS } from '@/i18n/codeTexts'
import { t } from '@/i18n/text'
import { sessionToast } from '@/ui/toast/sessionToast'

const ANSWER_MS = 6000

type AnsweredSocket = ReturnType<AppSocket['timeout']>

/** The service's word on it; none in time counts as a no. */
async function ask(request: (socket: AnsweredSocket) => Promise<OkAnswer>): Promise<OkAnswer> {
  const nothing: OkAnswer = { ok: false, error: '' }
  const socket = getSocket()
  // One that is not connected would keep the request for later.
  if (!socket?.connected) return nothing
  const answer: unknown = await request(socket.timeout(ANSWER_MS)).catch(() => nothing)
  return isRecord(answer) ? (answer as OkAnswer) : nothing
}

async function askAndTell(answer: Promise<OkAnswer>, done: string): Promise<void> {
  const toast = sessionToast()
  const told = await answer
  toast(told.ok ? done : t(codeKey(MOVE_ERRORS, told.error, 'srv.manage.moveErr')))
}

/** Takes somebody from one voice channel to another. */
export const moveInVoice = (userId: number, fromChannelId: number, toChannelId: number): void =>
  void askAndTell(
    ask((socket) => socket.emitWithAck('channel:call:move', { userId, fromChannelId, toChannelId })),
    t('srv.manage.movedPerson'),
  )

export const disconnectFromVoice = (userId: number, channelId: number): void =>
  void askAndTell(
    ask((socket) => socket.emitWithAck('channel:call:disconnect', { userId, channelId })),
    t('srv.manage.disconnected'),
  )
