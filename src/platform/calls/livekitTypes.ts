import type * as LiveKit from 'livekit-client'

/** The client for LiveKit servers, and what a phone and a browser do each in their own way. */
export interface LiveKitClient {
  LK: typeof LiveKit
  /** Once, before the first room. */
  registerGlobals(): void
  roomOptions: LiveKit.RoomOptions
  /** From now on a voice that came is heard. */
  play(voice: LiveKit.RemoteTrack): void
  silence(voice: LiveKit.RemoteTrack): void
  /** Gives back what a camera or a shared screen still holds after its end. */
  release(picture: MediaStreamTrack): void
}
