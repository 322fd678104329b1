import { getDocumentAsync } from 'expo-document-picker'
import { type ImagePickerResult, launchCameraAsync, launchImageLibraryAsync } from 'expo-image-picker'
import { askCamera } from '@/platform/otherApps/askPermissions'
import type { MediaPicker, PickedAsset } from '@/platform/types'
import { CUT_SIDE } from './cutSide'
import { drawnAnew } from './tavikGallery'
import { removeCopy } from './tempCopy'

const assetsOf = ({ assets }: ImagePickerResult): PickedAsset[] =>
  (assets ?? []).map(({ uri, type, fileName, mimeType }) => ({
    uri,
    kind: type === 'video' ? 'video' : 'image',
    name: fileName,
    mimeType,
  }))

export const mediaPicker: MediaPicker = {
  askForCamera: askCamera,
  // Asked for both, Android takes pictures only.
  camera: async (kind, quality) =>
    assetsOf(await launchCameraAsync({ mediaTypes: kind === 'video' ? 'videos' : 'images', quality })),
  library: async (limit, quality) =>
    assetsOf(
      await launchImageLibraryAsync({
        mediaTypes: ['images', 'videos'],
        allowsMultipleSelection: limit > 1,
        selectionLimit: limit,
        orderedSelection: true,
        quality,
      }),
    ),
  async cut(quality, [width, height]) {
    const picked = await launchImageLibraryAsync({
      mediaTypes: ['images'],
      allowsEditing: true,
      aspect: [width, height],
      quality: 1,
    })
    const [cut] = assetsOf(picked)
    if (!cut) return null
    // It still tells where the photo was taken, and is as large as the camera made it.
    const drawing = drawnAnew(cut.uri, CUT_SIDE, quality * 100)
    const { uri, mime } = await drawing.finally(() => removeCopy(cut.uri))
    const ending = mime.replace('image/', '.').replace('jpeg', 'jpg')
    return { ...cut, uri, name: cut.name?.replace(/\.\w+$/, ending), mimeType: mime }
  },
  async document() {
    // The package's own copy is made in the thread that draws: a long film freezes the app.
    const { assets } = await getDocumentAsync({ copyToCacheDirectory: false })
    const [file] = assets ?? []
    return file ? { uri: file.uri, name: file.name, mimeType: file.mimeType ?? '' } : null
  },
}
