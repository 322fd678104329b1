import type { LocalTrack } from 'livekit-client'
import type { LiveKitClient } from '@/platform/calls/livekitTypes'

/**
 * Hears it when the device behind a track is gone, and no other was found in its place: the client then mutes
 * the track by itself.
 */
export function onDeviceLost(
  track: LocalTrack,
  { TrackEvent }: LiveKitClient['LK'],
  onLost: () => void,
): void {
  let isGone = false
  track.on(TrackEvent.Ended, () => (isGone = true))
  track.on(TrackEvent.Restarted, () => (isGone = false))
  track.on(TrackEvent.Muted, () => isGone && onLost())
}
