/** What stays on the phone while the app is closed. */
export interface Storage {
  files: Record<string, string>
  secrets: Record<string, string>
}

/** What the app asks of the phone, as 'NotifeeApiModule.displayNotification'. */
export interface NativeCall {
  name: string
  args: unknown[]
}

/** What the user says to a question of the system, by permission. All others were given long ago. */
export type Answers = Record<string, () => Promise<'granted' | 'denied'>>

type Members = Record<string, unknown>
type Note = (call: NativeCall) => void
/** Sends an event of the system to the app. */
type Emit = (event: string, payload: unknown) => void

const doubles = new WeakSet<object>()
const isClass = (member: object) => /^class\b/.test(Function.prototype.toString.call(member))

/** Answers whatever it is asked: each member is a function, and has members again. `members` are the true ones. */
export function anything(note: Note, members: Members = {}, name = ''): object {
  const answer = (path: string, args: unknown[]) => {
    note({ name: path, args })
    return anything(note, {}, `${path}()`)
  }
  const double = new Proxy(function () {}, {
    get(own, key) {
      if (key === Symbol.toPrimitive) return () => 0
      // What has a `then` would be waited for.
      if (typeof key === 'symbol' || key === 'then' || (key in own && !(key in members)))
        return own[key as never]
      const path = name ? `${name}.${key}` : key
      const member = key in members ? members[key] : (members[key] = anything(note, {}, path))
      if (typeof member !== 'function' || doubles.has(member) || isClass(member)) return member
      return (...args: unknown[]) => {
        note({ name: path, args })
        return member.apply(members, args) as unknown
      }
    },
    set: (_own, key, value) => Reflect.set(members, key, value),
    apply: (_own, _this, args) => answer(name, args),
    construct: (_own, args) => answer(`new ${name}`, args),
  })
  doubles.add(double)
  return double
}

/** What Expo's packages build their classes on. */
class SharedObject {
  addListener = () => ({ remove() {} })
  release() {}
}

const fileSystem = ({ files }: Storage) => ({
  documentDirectory: 'file:///data/documents/',
  cacheDirectory: 'file:///data/cache/',
  FileSystemDirectory: class {
    constructor(public uri: string) {}
    validatePath() {}
    create() {}
    delete() {}
  },
  FileSystemDownloadTask: class extends SharedObject {
    async start(_url: string, { uri }: { uri: string }) {
      files[uri] = 'a file'
      return uri
    }
  },
  FileSystemFile: class {
    constructor(public uri: string) {}
    get exists() {
      return this.uri in files
    }
    validatePath() {}
    textSync = () => files[this.uri]
    write = (text: string) => void (files[this.uri] = text)
    delete = () => void delete files[this.uri]
    moveSync(to: { uri: string }) {
      files[to.uri] = files[this.uri]!
      this.delete()
    }
  },
})

/** Android tells a file's type from its address, if that has no unusual signs, and refuses what is no picture. */
const mediaLibrary = {
  Asset: class {
    static async create(uri: string) {
      if (!/\/[\w.%()-]+\.jpg$/.test(uri)) throw new Error('Primary directory DCIM not allowed')
      return { id: 'content://media/1' }
    }
  },
}

/** What is chosen tells where it was taken, until it is drawn anew. */
function photos({ files }: Storage) {
  const made = (name: string, text: string) => {
    const uri = `file:///data/cache/${name}.jpg`
    files[uri] = text
    return { uri, type: 'image' }
  }
  const drawn = { saveAsync: async () => made('drawn', 'GIF8') }
  return {
    ExpoImageManipulator: { manipulate: () => ({ renderAsync: async () => drawn }) },
    ExponentImagePicker: {
      launchImageLibraryAsync: async () => ({ assets: [made('chosen', 'GIF8 at home')] }),
    },
  }
}

/** Records silence for as long as it is told to. */
const audioRecorder = ({ files }: Storage) =>
  class extends SharedObject {
    uri = 'file:///data/cache/recording.m4a'
    private startedAt = 0
    prepareToRecordAsync = async () => void (files[this.uri] = 'silence')
    record = () => void (this.startedAt = Date.now())
    getStatus = () => ({ durationMillis: Date.now() - this.startedAt, metering: -60 })
    stop = async () => {}
  }

/** Files go up by XMLHttpRequest, which hears of its request by events. */
const uploads = (emit: Emit, { files }: Storage) => ({
  async sendRequest(method: string, url: string, id: number, headers: [string, string][], data: Members) {
    const body = new FormData()
    for (const { fieldName, uri, name, type } of data.formData as Record<string, string>[])
      body.append(fieldName!, new Blob([files[uri!]!], { type }), name)
    const answer = await fetch(url, { method, headers, body })
    emit('didReceiveNetworkResponse', [id, answer.status, {}, url])
    emit('didReceiveNetworkData', [id, await answer.text()])
    emit('didCompleteNetworkResponse', [id, '', false])
  },
})

/** The packages whose answers the app goes by. All others answer anything. */
export function nativeSide(
  serviceUrl: string,
  storage: Storage,
  note: Note,
  emit: Emit,
  appState: () => string,
  answers: Answers,
) {
  const { secrets } = storage
  const pixels = { width: 1080, height: 2400, scale: 3, fontScale: 1 }
  const config = { name: 'Tavik', slug: 'tavik', scheme: 'tavik', extra: { serverUrl: serviceUrl } }
  const packages: Record<string, Members> = {
    AccessibilityInfo: { isReduceMotionEnabled: (tell: (on: boolean) => void) => tell(false) },
    AppState: {
      getConstants: () => ({ initialAppState: appState() }),
      getCurrentAppState: (tell: (state: object) => void) => tell({ app_state: appState() }),
    },
    DeviceInfo: {
      getConstants: () => ({ Dimensions: { windowPhysicalPixels: pixels, screenPhysicalPixels: pixels } }),
    },
    ExpoAudio: { AudioRecorder: audioRecorder(storage) },
    ExpoCrypto: { getRandomValues: (bytes: Uint8Array<ArrayBuffer>) => void crypto.getRandomValues(bytes) },
    ExpoDocumentPicker: {
      /** A copy of its own would hold up the thread that draws, for good here. */
      getDocumentAsync: async ({ copyToCacheDirectory }: { copyToCacheDirectory: boolean }) =>
        copyToCacheDirectory || { assets: [{ uri: 'content://files/1', name: 'plan.pdf' }] },
    },
    ExpoLocalization: { getLocales: () => [{ languageCode: 'en', languageTag: 'en-US' }] },
    ExpoMediaLibraryNext: mediaLibrary,
    ExpoSecureStore: {
      deleteValueWithKeyAsync: async (key: string) => void delete secrets[key],
      getValueWithKeyAsync: async (key: string) => secrets[key] ?? null,
      setValueWithKeyAsync: async (value: string, key: string) => void (secrets[key] = value),
    },
    FileSystem: fileSystem(storage),
    ...photos(storage),
    NativeDOMCxx: {
      measureInWindow: (_view: object, tell: (...box: number[]) => void) => tell(0, 100, 360, 56),
    },
    NativeMicrotasksCxx: { queueMicrotask: (run: () => void) => queueMicrotask(run) },
    NativePerformanceCxx: { now: () => performance.now() },
    Networking: uploads(emit, storage),
    NotifeeApiModule: {
      createChannel: async ({ id }: { id: string }) => id,
      displayNotification: async () => {},
      getDisplayedNotifications: async () => [],
      getInitialNotification: async () => null,
    },
    PermissionsAndroid: {
      checkPermission: async (name: string) => !(name in answers),
      requestPermission: async (name: string) => answers[name]?.() ?? 'granted',
    },
    PlatformConstants: { getConstants: () => ({ Version: 35 }) },
    ReactNativeBlobUtil: {
      cp(_from: string, to: string, tell: () => void) {
        storage.files[to] = 'a file'
        tell()
      },
    },
    StatusBarManager: { getConstants: () => ({ HEIGHT: 24 }) },
  }
  const modules: Members = {
    ExponentConstants: { manifest: JSON.stringify(config), executionEnvironment: 'bare' },
  }
  for (const [name, members] of Object.entries(packages)) modules[name] = anything(note, members, name)
  // The app looks for these, and runs without.
  for (const name of ['ExpoGo', 'ExpoUpdates', 'EXDevLauncher', 'NativeReactNativeFeatureFlagsCxx'])
    modules[name] = undefined
  for (const name of ['Audio', 'Gallery', 'Media', 'Video']) modules[`Tavik${name}`] = undefined
  const classes = {
    EventEmitter: SharedObject,
    NativeModule: SharedObject,
    SharedObject,
    SharedRef: SharedObject,
  }
  return { ...classes, modules: anything(note, modules) }
}
