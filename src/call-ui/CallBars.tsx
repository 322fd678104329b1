import type { CallConversation } from '@/calls/callStore'

export function ActiveCallBar() {
  return null
}

export function OngoingCallBanner(_props: { conversation: CallConversation }) {
  return null
}
