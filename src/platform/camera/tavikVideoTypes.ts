export type CameraFacing = 'front' | 'back'

export interface CameraFrame {
  /** Of the request that it answers. */
  id: number
  width: number
  height: number
  /** A JPEG. */
  data: Uint8Array
}

/** The camera as single pictures, each made when it is asked for. */
export interface TavikVideoModule {
  /** Resolves once the camera runs. */
  start(facing: CameraFacing): Promise<void>
  stop(): void
  setFacing(facing: CameraFacing): Promise<void>
  /** `quality` in percent. */
  requestFrame(id: number, maxWidth: number, quality: number): void
  addListener(event: 'onFrame', listener: (frame: CameraFrame) => void): { remove(): void }
}

export interface CameraPreviewProps {
  fit?: 'cover' | 'contain'
}
