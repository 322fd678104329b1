import { vi } from 'vitest'
import type { Control } from './control'

/** An app of its own: no module is shared with the others, only the device's files. */
export async function startApp(name: string, service: { url: string; control: Control }) {
  vi.resetModules()
  vi.doMock('@/platform/device/buildInfo', () => ({
    buildInfo: { serverUrl: service.url, version: '1.0.0' },
  }))
  const { useChat } = await import('@/messaging/chats/chatStore')
  const { useChannels } = await import('@/messaging/channels/channelsStore')
  // Connects again after the service has closed a connection.
  await import('@/accounts/sessionWatch')
  const { disconnectSocket } = await import('@/core/service/socket')
  const { newSession } = await import('@/core/session/sessionGuard')
  const { outbox } = await import('@/messaging/chats/outbox')
  const { readOutboxText } = await import('@/messaging/chats/outboxFile')
  const session = service.control.signIn({ user: name })
  await useChat.getState().completeSignIn(session)
  return {
    name,
    id: session.user.id,
    chat: () => useChat.getState(),
    channels: () => useChannels.getState(),
    outbox: () => readOutboxText(session.user.id),
    /** As when the system ends the app: whatever was under way never comes back. */
    kill() {
      newSession()
      outbox.close(false)
      useChat.setState({ status: 'signedOut', user: null, socketConnected: false })
      disconnectSocket()
    },
    async rest<T>(path: string): Promise<T> {
      const headers = { authorization: `Bearer ${session.token}` }
      return (await fetch(`${service.url}/api${path}`, { headers })).json() as Promise<T>
    },
  }
}

export type TestApp = Awaited<ReturnType<typeof startApp>>
