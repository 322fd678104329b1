/** What the phone's call manager tells of its devices. */
export interface DeviceReport {
  /** JSON text of a list. */
  availableAudioDeviceList?: string
  selectedAudioDevice?: string
}

export type PhoneRoute = 'speaker' | 'earpiece' | 'bluetooth' | 'wired'

export const DEVICE_OF: Record<PhoneRoute, string> = {
  speaker: 'SPEAKER_PHONE',
  earpiece: 'EARPIECE',
  bluetooth: 'BLUETOOTH',
  wired: 'WIRED_HEADSET',
}
const ROUTES = Object.keys(DEVICE_OF) as PhoneRoute[]

export interface PhoneRoutes {
  there: PhoneRoute[]
  current: PhoneRoute | null
}

export function readRoutes({ availableAudioDeviceList, selectedAudioDevice }: DeviceReport): PhoneRoutes {
  let names: unknown = []
  try {
    names = JSON.parse(availableAudioDeviceList || '[]')
  } catch {
    // Nothing is known of the devices.
  }
  const listed = Array.isArray(names) ? names : []
  return {
    there: ROUTES.filter((route) => listed.includes(DEVICE_OF[route])),
    current: ROUTES.find((route) => DEVICE_OF[route] === selectedAudioDevice) ?? null,
  }
}

/** Where a call plays that is not to be on the loudspeaker. */
export const quietRoute = ({ there }: PhoneRoutes): PhoneRoute =>
  there.find((route) => route === 'bluetooth') ?? there.find((route) => route === 'wired') ?? 'earpiece'

export const hasHeadset = ({ there }: PhoneRoutes): boolean =>
  there.includes('bluetooth') || there.includes('wired')

/** A headset that was not there before: people expect the sound to go there. */
export const newHeadset = (before: PhoneRoutes, now: PhoneRoutes): PhoneRoute | undefined =>
  (['bluetooth', 'wired'] as const).find(
    (route) => now.there.includes(route) && !before.there.includes(route),
  )

/**
 * Another call wants the phone's sound, and gives it back. A film takes it for good, which stops nobody from
 * talking, and the short sound of a notice takes nothing away.
 */
export const isSoundTaken = (focusChange: string | undefined): boolean =>
  focusChange === 'AUDIOFOCUS_LOSS_TRANSIENT'
