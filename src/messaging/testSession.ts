import { expect, vi } from 'vitest'
import { useChat } from '@/messaging/chats/chatStore'
import { PASSWORD } from '../../service/seed/people'
import { service } from '../../service/testLive'

export const chat = () => useChat.getState()

export const eventually = (check: () => void) => vi.waitFor(check, { timeout: 5000, interval: 10 })

export const online = () =>
  eventually(() => expect([chat().status, chat().socketConnected]).toEqual(['signedIn', true]))

/** The app's own session in a service as it was at the start. */
export async function signInAnew(): Promise<void> {
  if (chat().status === 'signedIn') await chat().logout()
  service.control.reset()
  await chat().login('sara', PASSWORD)
  await online()
}
