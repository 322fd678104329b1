import type { CameraFrame, TavikVideoModule } from './tavikVideoTypes'

const listeners = new Set<(frame: CameraFrame) => void>()

export function tellPicture(frame: CameraFrame): void {
  for (const listener of listeners) listener(frame)
}

export const listenToCamera: TavikVideoModule['addListener'] = (_event, listener) => {
  listeners.add(listener)
  return { remove: () => void listeners.delete(listener) }
}
