import { getDocumentAsync } from 'expo-document-picker'
import { type ImagePickerResult, launchCameraAsync, launchImageLibraryAsync } from 'expo-image-picker'
import { askCamera } from '@/platform/otherApps/askPermissions'
import type { MediaPicker, PickedAsset } from '@/platform/types'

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
      quality,
    })
    return assetsOf(picked)[0] ?? null
  },
  async document() {
    const { assets } = await getDocumentAsync({ copyToCacheDirectory: true })
    const [file] = assets ?? []
    return file ? { uri: file.uri, name: file.name, mimeType: file.mimeType ?? '' } : null
  },
}
