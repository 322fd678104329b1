import { askForFiles } from './fileDialog.web'
import { addressOf } from './localFiles.web'
import type { MediaPicker, PickedAsset } from './types'

const MEDIA = 'image/*,video/*'

const assetOf = (file: File): PickedAsset => ({
  uri: addressOf(file),
  kind: file.type.startsWith('video/') ? 'video' : 'image',
  name: file.name,
  mimeType: file.type,
})

export const mediaPicker: MediaPicker = {
  // The browser asks by itself.
  askForCamera: async () => true,
  camera: async () => (await askForFiles({ accept: MEDIA, capture: true })).map(assetOf),
  library: async (limit) => (await askForFiles({ accept: MEDIA, multiple: limit > 1 })).map(assetOf),
  async square() {
    const [file] = await askForFiles({ accept: 'image/*' })
    return file ? assetOf(file) : null
  },
  async document() {
    const [file] = await askForFiles({})
    return file ? { uri: addressOf(file), name: file.name, mimeType: file.type } : null
  },
}
