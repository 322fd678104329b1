export type CameraFacing = 'front' | 'back'

export interface CameraFrame {
  /** Of the request that it answers. */
  id: number
  width: number
  height: number
  /** A JPEG. */
  data: Uint8Array
}

export interface CameraEvents {
  onFrame: CameraFrame
  /** It was taken away, and is off now. */
  onLost: object
}

/** The camera as single pictures, each made when it is asked for. */
export interface TavikVideoModule {
  /** Resolves once the camera runs. */
  start(facing: CameraFacing): Promise<void>
  stop(): void
  setFacing(facing: CameraFacing): Promise<void>
  /** `quality` in percent. */
  requestFrame(id: number, maxWidth: number, quality: number): void
  addListener<Event extends keyof CameraEvents>(
    event: Event,
    listener: (payload: CameraEvents[Event]) => void,
  ): { remove(): void }
}

export interface CameraPreviewProps {
  fit?: 'cover' | 'contain'
}
