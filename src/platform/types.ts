/** What the phone gives. Each contract has a phone half (`name.ts`) and a browser half (`name.web.ts`). */

/** Small texts in the app's documents folder; read while modules load, so all of it is synchronous. */
export interface Files {
  /** null when the file does not exist or cannot be read. */
  read(name: string): string | null
  /** false when it could not be written. */
  write(name: string, text: string): boolean
  remove(name: string): void
}

/** The secure store. A failure rejects; an absent entry is null. */
export interface Secrets {
  get(key: string): Promise<string | null>
  set(key: string, value: string): Promise<void>
  remove(key: string): Promise<void>
  /** Hears which entries another window of the app has changed. */
  listen(listener: (key: string) => void): Unlisten
}

/** What one window of the app remembers for itself when it is loaded anew. */
export interface OwnWindow {
  read(name: string): string | null
  write(name: string, text: string): void
}

/** What the windows of the app wait for in one another. */
export interface WindowWork {
  announce(name: string, work: Promise<unknown>): void
  /** Resolves once no window is at it any more; with false where there is only this one. */
  finished(name: string): Promise<boolean>
  /** Whether any window is at it. */
  isUnderWay(name: string): Promise<boolean>
  /** Begins the work once no other window is at it, be it done there or its window closed. */
  inTurn(name: string, work: () => Promise<unknown>): void
}

export type Unlisten = () => void

export interface ForegroundState {
  isActive(): boolean
  /** Hears every change between foreground (true) and background (false). */
  listen(listener: (active: boolean) => void): Unlisten
}

/** The hardware back key; in a browser Escape and the browser's own back. */
export interface BackKey {
  /** The newest handler is asked first; one that returns true has taken the key. */
  listen(handler: () => boolean): Unlisten
}

export interface SoftKeyboard {
  /** Whoever enters a text field here writes on the screen. */
  isUsed(): boolean
  isShown(): boolean
  height(): number
  hide(): void
  /** Hides it and leaves the text field focused where the system can. */
  hideKeepingFocus(): void
  listen(listener: (height: number) => void): Unlisten
}

export interface DeviceLocale {
  languageCode: string | null
  regionCode: string | null
}

export interface BuildInfo {
  /** The configured service address, '' when the build has none. */
  serverUrl: string
  version: string
  versionCode: number
  applicationId: string
  brand: string
  manufacturer: string
  deviceName: string
  /** The package that installed the app. */
  installSource: string | null
  isDev: boolean
}

export interface Vibrator {
  /** Plays one of the phone's haptic constants, as "LONG_PRESS"; false when the phone lacks it. */
  perform(constant: string): Promise<boolean>
  vibrate(ms: number): void
  /** Waits and buzzes in turn, in ms, over and over. */
  repeat(pattern: readonly number[]): void
  cancel(): void
}

export type PhoneBookPermission = 'granted' | 'denied' | 'blocked' | 'undetermined'

export interface RawPhoneBookEntry {
  firstName: string
  lastName: string
  name: string
  numbers: string[]
}

export interface PhoneBook {
  permission(): Promise<PhoneBookPermission>
  ask(): Promise<PhoneBookPermission>
  read(): Promise<RawPhoneBookEntry[]>
}

export interface Links {
  /** Rejects when nothing can open the address. */
  open(url: string): Promise<void>
  openAppSettings(): Promise<void>
}

export interface Clipboard {
  copy(text: string): Promise<void>
}

export interface ShareSheet {
  /** 'copied' where there is no share sheet: the text lies in the clipboard, and the user should hear of it. */
  share(text: string): Promise<'shared' | 'copied'>
}

export interface SystemReduceMotion {
  ask(): Promise<boolean>
  listen(listener: (reduce: boolean) => void): Unlisten
}

/** One report about the sound that was loaded last; times in seconds. */
export interface SoundStatus {
  playing: boolean
  /** More of the sound has to come before it goes on. */
  buffering: boolean
  /** It has played to its end just now. */
  finished: boolean
  failed: boolean
  /** 0 while unknown. */
  duration: number
  position: number
}

export interface TrackInfo {
  title: string
  artist: string | null
  album: string | null
  artworkUrl: string | null
}

export interface LockScreenInfo extends TrackInfo {
  hasNext: boolean
}

/** Plays one sound at a time and reports every 250 ms while it does. Each operation may throw. */
export interface SoundPlayer {
  /** Takes the place of the sound before; silent until `play`. */
  load(url: string): void
  play(): void
  pause(): void
  seek(seconds: number): Promise<void>
  setRate(rate: number): void
  /** The system's own controls for this player; they know no other track. */
  showControls(info: TrackInfo): void
  updateControls(info: TrackInfo): void
  hideControls(): void
  /** For a native module that follows the player by itself. */
  source: unknown
}

export interface MediaLabels {
  channelName: string
  seekBack: string
  seekForward: string
}

/** Controls on the lock screen that also step through the queue. Each operation may throw. */
export interface TavikMediaModule {
  setLabels?(labels: MediaLabels): void
  activate(source: unknown, info: LockScreenInfo): void
  update(info: LockScreenInfo): void
  deactivate(): void
  addListener(event: 'onCommand', listener: (payload: { command?: unknown }) => void): { remove(): void }
}

/** A file on the phone, or one that the page holds. */
export interface LocalFile {
  uri: string
  name: string
  mimeType: string
}

export interface PickedAsset {
  uri: string
  kind: 'image' | 'video'
  name?: string | null
  mimeType?: string
}

/**
 * The system's own camera and choosers. Pictures and videos that they give are copies of the app's own; nothing when
 * the user went back. Failures reject.
 */
export interface MediaPicker {
  askForCamera(): Promise<boolean>
  /** `quality` from 0 to 1; below 1 pictures are compressed. */
  camera(kind: PickedAsset['kind'], quality: number): Promise<PickedAsset[]>
  /** In the order in which they were chosen. */
  library(limit: number, quality: number): Promise<PickedAsset[]>
  /** One picture, cut to this width and height: by the user where the system can. */
  cut(quality: number, aspect: readonly [number, number]): Promise<PickedAsset | null>
  /** Still another app's: `makeCopy` makes it the app's own. */
  document(): Promise<LocalFile | null>
}

export interface PreparedImage {
  uri: string
  /** It is a copy: a JPEG or WebP no larger than asked for. */
  changed: boolean
  mime: string
}

/** The copy of a file that the phone now has. */
export interface SavedFile {
  uri: string
  mime: string
  /** As the user is told. */
  folder: string
}

export interface GalleryAccess {
  state: 'all' | 'partial' | 'none' | 'unavailable'
  images: boolean
  videos: boolean
  /** Asking can still grant it. */
  canAsk: boolean
  /** Items that the user chose when asked just now, where the system tells. */
  added?: string[]
}

export interface GalleryItem {
  id: string
  uri: string
  kind: 'image' | 'video'
  name: string
  mime: string
  /** Epoch ms. */
  date: number
  /** In ms. */
  duration: number
}

export interface GalleryAlbum {
  id: string
  name: string
  cover: string
  count: number
}

export type SaveKind = 'image' | 'video' | 'file'

export interface SaveProgress {
  id: string
  fraction: number
}

export type SaveErrorCode = 'ERR_SAVE_NETWORK' | 'ERR_SAVE_GONE' | 'ERR_SAVE_DENIED' | 'ERR_SAVE_FAILED'

/** The phone's media store. */
export interface TavikGalleryModule {
  /** Makes the name safe. Rejects with a `code`: one of SaveErrorCode, or another. */
  save(url: string, progressId: string, kind: SaveKind, name: string): Promise<SavedFile>
  exists(uri: string): Promise<boolean>
  /** false when no app can. */
  open(uri: string, mime: string): Promise<boolean>
  prepareImage(uri: string, maxSide: number, quality: number): Promise<PreparedImage>
  access(): Promise<GalleryAccess>
  /** With partial access it lets the user choose more items. */
  requestAccess(): Promise<GalleryAccess>
  /** Newest first; fewer than `count` at the end. */
  recent(count: number, offset: number, albumId: string | null): Promise<GalleryItem[]>
  albums(): Promise<GalleryAlbum[]>
  thumb(uri: string, size: number): Promise<string>
  addListener(event: 'onSaveProgress', listener: (progress: SaveProgress) => void): { remove(): void }
}

/** One recording by the microphone. Each operation but `drop` may fail. */
export interface VoiceRecorder {
  /** The system may ask the user first; false when they refuse. */
  allowed(): Promise<boolean>
  prepare(): Promise<void>
  start(): void
  /** How much has been recorded, in ms. Ends with the recording. */
  length(): number
  /** How loud it is now, in dB below full scale; null when that cannot be told. */
  level(): number | null
  /** The finished file, its name without an ending. */
  stop(): Promise<Pick<LocalFile, 'uri' | 'mimeType'> & { ending: string }>
  /** Gives the microphone back and removes what was recorded. Never fails. */
  drop(): void
}

/** What lets calls and messages be seen while the app is closed. null: nobody can tell. */
export interface PhonePermissions {
  noticesAllowed(): Promise<boolean | null>
  /** Asks, or leads to the page of the system where the user can allow them. False: the app can do neither. */
  allowNotices(): Promise<boolean>
  /** Whether a ringing call may light up a locked phone. */
  fullScreenAllowed(): Promise<boolean | null>
  openFullScreenPage(): Promise<void>
  /** On phones of one maker, answering from a notice needs a permission of its own. Nobody can tell whether it is given. */
  openPopupsPage(): Promise<void>
  openAutostartPage(): Promise<void>
}
