import { type Dispatch, useEffect, useRef, useState } from 'react'
import { createFlowKit, type FlowKit } from '@/auth/flow/flowKit'
import { useChat } from '@/messaging/chats/chatStore'
import { softKeyboard } from '@/platform/keyboard/softKeyboard'
import type { SignInEvent } from './signInFlow'

/** The one kit of a sign-in screen. */
export function useFlowKit(dispatch: Dispatch<SignInEvent>): FlowKit {
  const mounted = useRef(false)
  useEffect(() => {
    mounted.current = true
    return () => {
      mounted.current = false
    }
  }, [])
  const [kit] = useState(() => {
    const cover = (event: SignInEvent) => {
      softKeyboard.hide()
      dispatch(event)
    }
    return createFlowKit({
      // Signed in, the screen is on its way out and changes no more.
      isShown: () => mounted.current && useChat.getState().status !== 'signedIn',
      openGate: (gate) => cover({ type: 'gateOpened', gate }),
      askNewPassword: (reply) => cover({ type: 'mayRenew', reply }),
    })
  })
  return kit
}
