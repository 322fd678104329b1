import { askPage, holdVoicePage, remindPage, sendToPage, whenPageReady } from '../voice/pageVoice'
import { onCamera } from './cameraEvents'
import { showCamera } from './shownCamera'
import type { CameraFacing, TavikVideoModule } from './tavikVideoTypes'

/** Some phones open one camera at a time, and the preview takes a moment to let go of the other. */
const RELEASE_MS = 200

const order = (name: 'start' | 'stop' | 'setFacing' | 'requestFrame', ...args: unknown[]) =>
  ({ camera: true, name, args }) as const

/** Rises with every start and stop: what was begun before the last one counts no more. */
let turn = 0

function runs(facing: CameraFacing): void {
  remindPage('camera', order('start', facing))
  showCamera({ facing })
}

/** The browser's camera, in the page that also makes the sound of calls. */
export const pageCamera: TavikVideoModule = {
  addListener: onCamera,

  async start(facing) {
    turn += 1
    const ours = turn
    holdVoicePage('camera', true)
    await whenPageReady()
    if (ours !== turn) return
    await askPage(order('start', facing))
    if (ours === turn) runs(facing)
  },

  stop() {
    turn += 1
    remindPage('camera', null)
    showCamera(null)
    sendToPage(order('stop'))
    holdVoicePage('camera', false)
  },

  async setFacing(facing) {
    const before = facing === 'front' ? 'back' : 'front'
    const ours = turn
    showCamera(null)
    await new Promise((resolve) => setTimeout(resolve, RELEASE_MS))
    if (ours !== turn) return
    try {
      await askPage(order('setFacing', facing))
      if (ours === turn) runs(facing)
    } catch (error) {
      if (ours === turn) runs(before)
      throw error
    }
  },

  requestFrame: (...request) => sendToPage(order('requestFrame', ...request)),
}
