import { type Dispatch, useState } from 'react'
import { createFlowKit, type FlowKit } from '@/auth/flow/flowKit'
import { useChat } from '@/messaging/chats/chatStore'
import { softKeyboard } from '@/platform/keyboard/softKeyboard'
import { useIsHere } from '@/ui/useIsHere'
import type { SignInEvent } from './signInFlow'

/** The one kit of a sign-in screen. */
export function useFlowKit(dispatch: Dispatch<SignInEvent>): FlowKit {
  const isHere = useIsHere()
  const [kit] = useState(() => {
    const cover = (event: SignInEvent) => {
      softKeyboard.hide()
      dispatch(event)
    }
    return createFlowKit({
      // Signed in, the screen is on its way out and changes no more.
      isShown: () => isHere() && useChat.getState().status !== 'signedIn',
      openGate: (gate) => cover({ type: 'gateOpened', gate }),
      askNewPassword: (reply) => cover({ type: 'mayRenew', reply }),
    })
  })
  return kit
}
