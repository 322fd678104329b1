import type { AudioRoute } from '@/calls/routeRules'

/** What each way out for the call's sound is called, and its icon. */
export const routeLooks = {
  speaker: { label: 'call.speaker', icon: 'volume' },
  earpiece: { label: 'call.earpiece', icon: 'device' },
  bluetooth: { label: 'call.bluetooth', icon: 'bluetooth' },
  wired: { label: 'call.headset', icon: 'headset' },
  usb: { label: 'call.headset', icon: 'headset' },
} as const satisfies Record<AudioRoute, object>
