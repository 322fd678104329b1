import { isInCall, useCall } from '@/calls/callStore'
import { useHeld, usePresence } from '@/ui/motion/usePresence'
import { useCallScreen } from './ring/answer'
import { CallWaitingCard } from './ring/CallWaitingCard'
import { RingScreen } from './ring/RingScreen'

/** Shows the call that rings: over everything, or as a card while another call goes on. */
export function IncomingCallOverlay() {
  useCallScreen()
  const incoming = useCall((state) => state.incoming)
  const inCall = useCall(isInCall)
  const visible = incoming !== null
  const [present, finish] = usePresence(visible)
  // An answer ends the ring before it begins the call: what leaves must not change by it.
  const ring = useHeld(incoming, visible)
  const isSecond = useHeld(inCall, visible)
  if (!present || !ring) return null
  const Presentation = isSecond ? CallWaitingCard : RingScreen
  return <Presentation incoming={ring} visible={visible} onExited={finish} />
}
