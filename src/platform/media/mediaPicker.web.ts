import type { MediaPicker, PickedAsset } from '@/platform/types'
import { CUT_SIDE } from './cutSide'
import { askForFiles } from './fileDialog.web'
import { addressOf } from './localFiles.web'
import { cutPicture } from './pictureWork.web'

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
  camera: async (kind) => (await askForFiles({ accept: `${kind}/*`, capture: true })).map(assetOf),
  library: async (limit) => (await askForFiles({ accept: MEDIA, multiple: limit > 1 })).map(assetOf),
  async cut(quality, [width, height]) {
    const [file] = await askForFiles({ accept: 'image/*' })
    if (!file) return null
    // What cannot be drawn goes up as it is, and the service says what is wrong with it.
    const cut = await cutPicture(file, width / height, CUT_SIDE, quality).catch(() => null)
    if (!cut) return assetOf(file)
    const ending = cut.type.replace('image/', '.').replace('jpeg', 'jpg')
    return assetOf(new File([cut], file.name.replace(/\.\w+$/, ending), { type: cut.type }))
  },
  async document() {
    const [file] = await askForFiles({})
    return file ? { uri: addressOf(file), name: file.name, mimeType: file.type } : null
  },
}
