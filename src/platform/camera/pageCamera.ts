import { askPage, holdVoicePage, remindPage, sendToPage, whenPageReady } from '../voice/pageVoice'
import { listenToCamera } from './cameraEvents'
import { showCamera } from './shownCamera'
import type { CameraFacing, TavikVideoModule } from './tavikVideoTypes'

/** Some phones open one camera at a time, and the preview takes a moment to let go of the other. */
const RELEASE_MS = 200

const order = (name: 'start' | 'stop' | 'setFacing' | 'requestFrame', ...args: unknown[]) =>
  ({ camera: true, name, args }) as const

function runs(facing: CameraFacing): void {
  remindPage('camera', order('start', facing))
  showCamera({ facing })
}

/** The browser's camera, in the page that also makes the sound of calls. */
export const pageCamera: TavikVideoModule = {
  addListener: listenToCamera,

  async start(facing) {
    holdVoicePage('camera', true)
    await whenPageReady()
    await askPage(order('start', facing))
    runs(facing)
  },

  stop() {
    remindPage('camera', null)
    showCamera(null)
    sendToPage(order('stop'))
    holdVoicePage('camera', false)
  },

  async setFacing(facing) {
    const before = facing === 'front' ? 'back' : 'front'
    showCamera(null)
    await new Promise((resolve) => setTimeout(resolve, RELEASE_MS))
    try {
      await askPage(order('setFacing', facing))
      runs(facing)
    } catch (error) {
      runs(before)
      throw error
    }
  },

  requestFrame: (...request) => sendToPage(order('requestFrame', ...request)),
}
