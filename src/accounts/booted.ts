import { useChat } from '@/messaging/chats/chatStore'

/** Resolves once it is known whether somebody is signed in. */
export function booted(): Promise<void> {
  return new Promise((resolve) => {
    if (useChat.getState().status !== 'booting') return resolve()
    const stop = useChat.subscribe(({ status }) => {
      if (status === 'booting') return
      stop()
      resolve()
    })
  })
}
