import { useEffect, useRef, useState } from 'react'
import { useChat } from '@/messaging/chats/chatStore'
import { softKeyboard } from '@/platform/softKeyboard'
import { createFlowKit, type FlowKit, type OpenGate } from './flowKit'

/** The one kit of a sign-in screen. */
export function useFlowKit(onGate: (gate: OpenGate) => void): FlowKit {
  const mounted = useRef(false)
  useEffect(() => {
    mounted.current = true
    return () => {
      mounted.current = false
    }
  }, [])
  const [kit] = useState(() =>
    createFlowKit({
      // Signed in, the screen is on its way out and changes no more.
      isShown: () => mounted.current && useChat.getState().status !== 'signedIn',
      openGate(gate) {
        softKeyboard.hide()
        onGate(gate)
      },
    }),
  )
  return kit
}
