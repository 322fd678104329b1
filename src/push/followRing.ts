import { pause } from '@/core/pause'
import { cancelIncomingCall } from '@/platform/notices/callNotices'
import { RING_S } from '@/platform/sound/ringPattern'
import { openLine } from './ownLine'

/** Ends the ring that a push began once the call rings no more: a closed app hears of it in no other way. */
export async function followRing(conversationId: number, account: number): Promise<void> {
  const line = openLine(account)
  if (!line) return
  const isOver = new Promise<void>((resolve) => {
    const end = (call: { conversationId?: number }) => call.conversationId === conversationId && resolve()
    line.on('connect', () => void line.emit('call:queryParticipants', { conversationId }))
    line.on('call:cancelled', end)
    line.on('call:ended', end)
    line.on('call:state', (call) => {
      const invite = call.invites.find(({ userId }) => userId === account)
      if (!call.active || (invite && invite.state !== 'ringing')) end(call)
    })
  })
  await Promise.race([isOver, pause(RING_S * 1000)])
  line.disconnect()
  await cancelIncomingCall(conversationId)
}
