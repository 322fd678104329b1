import { requireOptionalNativeModule } from 'expo'
import { Directory, File, Paths } from 'expo-file-system'
import { Image } from 'expo-image'
import { ImageManipulator, SaveFormat } from 'expo-image-manipulator'
import {
  Album,
  Asset,
  AssetField,
  getPermissionsAsync,
  MediaType,
  presentPermissionsPicker,
  Query,
  requestPermissionsAsync,
} from 'expo-media-library'
import { getAlbumsAsync } from 'expo-media-library/legacy'
import { Platform } from 'react-native'
import ReactNativeBlobUtil from 'react-native-blob-util'
import type {
  GalleryAccess,
  GalleryItem,
  PreparedImage,
  SaveKind,
  SaveProgress,
  TavikGalleryModule,
} from '@/platform/types'
import { eventHub } from '../eventHub'
import { safeFileName } from './safeFileName'
import { SaveError, saveErrorOf } from './saveError'

const FOLDER = 'Tavik'
const ANDROID_10 = 29
/** Types of pictures that may be transparent. */
const CLEAR = /png|webp/

/** No path may hold these, and the package does not write them in another way. */
const NO_PATH = /[[\]|^]/g

/** The media library takes a file for a picture or video only where its address shows no other signs. */
const plainAddress = (uri: string): string =>
  uri.replace(/[^/]+$/, (name) =>
    name.replace(/[^\w.%()-]/g, (sign) => `%${sign.charCodeAt(0).toString(16)}`),
  )

/** The media library does not tell what a file is. */
const MIMES: Readonly<Record<string, string>> = {
  png: 'image/png',
  gif: 'image/gif',
  webp: 'image/webp',
  heic: 'image/heic',
  mov: 'video/quicktime',
  webm: 'video/webm',
  '3gp': 'video/3gpp',
  mkv: 'video/x-matroska',
}

const { tell, on } = eventHub<{ onSaveProgress: SaveProgress }>()
let saves = 0

const endingOf = (name: string): string => name.split('.').at(-1)?.toLowerCase() ?? ''

const mimeOf = (name: string, kind: 'image' | 'video'): string =>
  MIMES[endingOf(name)] ?? (kind === 'video' ? 'video/mp4' : 'image/jpeg')

async function access(): Promise<GalleryAccess> {
  const { granted, canAskAgain, accessPrivileges } = await getPermissionsAsync(false, ['photo', 'video'])
  const state = accessPrivileges === 'limited' ? 'partial' : granted ? 'all' : 'none'
  return { state, images: state !== 'none', videos: state !== 'none', canAsk: canAskAgain }
}

const mediaOf = (albumId: string | null) => {
  const query = new Query().within(AssetField.MEDIA_TYPE, [MediaType.IMAGE, MediaType.VIDEO])
  return (albumId ? query.album(new Album(albumId)) : query).orderBy({
    // Downloads and screenshots often do not tell when they were taken, and would come last.
    key: AssetField.MODIFICATION_TIME,
    ascending: false,
  })
}

async function recent(count: number, offset: number, albumId: string | null): Promise<GalleryItem[]> {
  const found = await mediaOf(albumId).limit(count).offset(offset).exeForMetadata()
  return found.map(({ id, mediaType, filename, modificationTime, duration }) => {
    const kind = mediaType === MediaType.VIDEO ? 'video' : 'image'
    return {
      id,
      uri: id,
      kind,
      name: filename ?? '',
      mime: mimeOf(filename ?? '', kind),
      date: modificationTime ?? 0,
      duration: duration ?? 0,
    }
  })
}

/** Older phones keep their storage closed until the user opens it. */
async function withPermission<Result>(store: () => Promise<Result>): Promise<Result> {
  try {
    return await store().catch(async (failure) => {
      // One package names the permission, the other only what became of it.
      if (!/permission|no such file|not be created/i.test(String(failure))) throw failure
      if (!(await requestPermissionsAsync(true)).granted) throw new SaveError('ERR_SAVE_DENIED')
      return store()
    })
  } catch (failure) {
    throw failure instanceof SaveError ? failure : new SaveError('ERR_SAVE_FAILED')
  }
}

const pathOf = (uri: string): string => decodeURIComponent(uri.replace('file://', ''))

/** Before Android 10 downloads are plain files: the package would leave them empty, and theirs beside them. */
async function storePlainly(file: File): Promise<string> {
  const { fs } = ReactNativeBlobUtil
  const folder = `${fs.dirs.LegacyDownloadDir}/${FOLDER}`
  // Where it is missing after all, the copy fails.
  await fs.mkdir(folder).catch(() => {})
  const stored = new File(`file://${folder}`, file.name)
  await fs.cp(pathOf(file.uri), pathOf(stored.uri))
  return stored.uri
}

async function store(file: File, kind: SaveKind, name: string) {
  // The system knows no type for names with spaces or Persian letters.
  const mime = new File(Paths.cache, `file.${endingOf(name)}`).type || 'application/octet-stream'
  if (kind !== 'file')
    return { uri: (await Asset.create(plainAddress(file.uri))).id, mime, folder: 'Pictures' }
  const folder = `Download/${FOLDER}`
  if (Number(Platform.Version) < ANDROID_10) return { uri: await storePlainly(file), mime, folder }
  const { copyToMediaStore } = ReactNativeBlobUtil.MediaCollection
  const listed = { name, parentFolder: FOLDER, mimeType: mime }
  return { uri: await copyToMediaStore(listed, 'Download', pathOf(file.uri)), mime, folder }
}

/** A copy without what the camera has written into the file. Rejects for what moves. */
export async function drawnAnew(uri: string, maxSide: number, quality: number): Promise<PreparedImage> {
  // Read in the size that is wanted: a very large picture does not fit into the memory.
  const picture = await Image.loadAsync(uri, { maxWidth: maxSide, maxHeight: maxSide })
  const image = await ImageManipulator.manipulate(picture).renderAsync()
  // A JPEG would be black where the picture is transparent.
  const format = CLEAR.test(new File(uri).type) ? SaveFormat.WEBP : SaveFormat.JPEG
  const saved = await image.saveAsync({ compress: quality / 100, format })
  return { uri: saved.uri, changed: true, mime: `image/${format}` }
}

const phoneGallery: TavikGalleryModule = {
  async save(url, id, kind, givenName) {
    const name = safeFileName(givenName, kind)
    // A folder of its own: two files of one name may come at once.
    const folder = new Directory(Paths.cache, `save-${Date.now()}-${++saves}`)
    folder.create()
    try {
      const file = await File.createDownloadTask(url, new File(folder, name.replace(NO_PATH, '_')), {
        onProgress: ({ bytesWritten, totalBytes }) => {
          if (totalBytes > 0) tell('onSaveProgress', { id, fraction: bytesWritten / totalBytes })
        },
      }).downloadAsync()
      if (!file) throw new SaveError('ERR_SAVE_NETWORK')
      return await withPermission(() => store(file, kind, name))
    } catch (failure) {
      throw saveErrorOf(failure)
    } finally {
      folder.delete()
    }
  },
  exists: async (uri) => new File(uri).exists,
  async open(uri, type) {
    await ReactNativeBlobUtil.android.actionViewIntent(pathOf(uri), type)
    return true
  },

  prepareImage: drawnAnew,

  access,
  async requestAccess() {
    const before = await access()
    if (before.state === 'partial') await presentPermissionsPicker(['photo', 'video'])
    else await requestPermissionsAsync(false, ['photo', 'video'])
    return access()
  },
  recent,
  async albums() {
    const albums = await getAlbumsAsync()
    const covered = albums.map(async ({ id, title, assetCount }) => {
      const [newest] = await recent(1, 0, id)
      return newest ? [{ id, name: title, cover: newest.uri, count: assetCount, date: newest.date }] : []
    })
    // The package gives them in no order.
    return (await Promise.all(covered)).flat().sort((one, other) => other.date - one.date)
  },
  /** They are made smaller as they are drawn, and of a video that is its first frame. */
  thumb: async (uri) => uri,

  addListener: on,
}

export const TavikGallery: TavikGalleryModule | null =
  requireOptionalNativeModule<TavikGalleryModule>('TavikGallery') ?? phoneGallery
