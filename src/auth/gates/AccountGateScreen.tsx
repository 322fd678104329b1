import { gateOf } from '@/core/session/accountGate'
import { useCoverRelease } from '@/core/session/switchCover'
import { useChat } from '@/messaging/chats/chatStore'
import { useHeld } from '@/ui/motion/usePresence'
import { ContactSetup } from './ContactSetup'
import { ForcePasswordChange } from './ForcePasswordChange'

/** All that an account sees until its gate is passed. */
export function AccountGateScreen() {
  useCoverRelease()
  const gate = useChat((state) => gateOf(state.user))
  // Let through, the screen still fades out.
  const shown = useHeld(gate, gate !== null)
  return shown === 'password' ? <ForcePasswordChange /> : <ContactSetup />
}
