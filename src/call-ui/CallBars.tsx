import type { CallConversation } from '@/calls/callState'

export function ActiveCallBar() {
  return null
}

export function OngoingCallBanner(_props: { conversation: CallConversation }) {
  return null
}
