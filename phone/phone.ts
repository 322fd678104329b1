import { spawnSync } from 'node:child_process'
import { existsSync, mkdirSync, readFileSync } from 'node:fs'
import path from 'node:path'
import vm from 'node:vm'
import { WebSocket } from 'ws'
import type { voicePage } from '../src/platform/voice/pageVoice'
import { anything, nativeSide, type NativeCall, type Storage } from './nativeSide'

type Run = (...args: unknown[]) => unknown

interface View {
  tag: number
  kind: string
  props: Record<string, unknown>
  /** React's own record of it, which holds the functions. */
  fiber: { memoizedProps: Record<string, unknown> | null }
  children: View[]
}

const root = path.resolve(import.meta.dirname, '..')
const bundleFile = path.join(root, 'dist', 'phone', 'app.js')
/** The last lines of a bundle, which start it. */
const STARTS = /^__r\((.+)\);$/gm
const FRAME_MS = 16
/** So late a busy phone tells of measures. */
const LAYOUT_MS = 50
const INSETS = { top: 24, right: 0, bottom: 24, left: 0 }

/** Bundles the app as a release for phones does, but with modules that go by their paths. */
export function bundleApp({ reuse }: { reuse: boolean }): void {
  if (reuse && existsSync(bundleFile)) return
  console.log('bundling the app for the phone …')
  mkdirSync(path.dirname(bundleFile), { recursive: true })
  const options = ['--platform=android', '--entry-file=src/entry.ts', '--dev=false', '--minify=false']
  const env = { ...process.env, EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1', EXPO_USE_METRO_REQUIRE: '1' }
  const command = ['expo', 'export:embed', ...options, `--bundle-output=${bundleFile}`]
  const { status, stderr } = spawnSync('npx', command, { cwd: root, env, encoding: 'utf8' })
  if (status !== 0) throw new Error(stderr)
}

const soon = (run: Run, ...args: unknown[]) => queueMicrotask(() => run(...args))

/** On a phone motion runs in an engine of its own. Here it shares the app's: of two modules the first one counts. */
const WORKLETS = `__d((...parts) => { parts[4].exports = worklets }, 'node_modules/react-native-worklets/src/index.ts')`
const worklets = { __esModule: true, scheduleOnRN: soon, scheduleOnUI: soon }

/** What the engine of a phone has by itself, or the packages for the line make of it. */
const engine = {
  ...{ ArrayBuffer, Uint8Array, TextEncoder, atob, btoa, queueMicrotask },
  ...{ setTimeout, clearTimeout, setInterval, clearInterval, setImmediate, clearImmediate },
  HermesInternal: { hasPromise: () => true },
  requestAnimationFrame: (run: Run) => setTimeout(() => run(performance.now()), FRAME_MS),
  cancelAnimationFrame: clearTimeout,
  // The motion package then keeps time by this clock.
  jest: {},
  _getAnimationTimestamp: () => performance.now(),
}
const lineOf = (phone: { delayMs: number }) => ({
  WebSocket: class extends WebSocket {
    override emit(event: string, ...args: unknown[]): boolean {
      if (event !== 'message') return super.emit(event, ...args)
      setTimeout(() => super.emit(event, ...args), phone.delayMs)
      return true
    }
    override send(data: string | Buffer): void {
      setTimeout(() => super.send(data), phone.delayMs)
    }
    override close(): void {
      setTimeout(() => super.close(), phone.delayMs)
    }
  },
  fetch(url: string, { signal, ...request }: RequestInit = {}) {
    const ending = new AbortController()
    signal?.addEventListener('abort', () => ending.abort())
    return fetch(url, { ...request, signal: ending.signal })
  },
})

/** The app's program for phones, over a double of the phone. Its window is closed until `open`. */
export class Phone {
  /** What went wrong in the app, and what it warned of. */
  readonly errors: string[] = []
  readonly calls: NativeCall[] = []
  /** So long whatever goes over its socket takes, each way. Changed while something is on its way, that may be overtaken. */
  delayMs = 0
  private views: View[] = []
  private readonly measured = new Set<number>()
  private readonly callable: Record<string, () => Record<string, Run>> = {}
  private state = 'background'
  private tell: (fiber: View['fiber'], event: string, payload: object) => void = () => {}
  private readonly context: vm.Context

  constructor(
    serviceUrl: string,
    readonly storage: Storage = { files: {}, secrets: {} },
  ) {
    const note = (call: NativeCall) => {
      this.calls.push(call)
      if (call.name === 'ExceptionsManager.reportException')
        this.fail((call.args as [{ message: string }])[0].message)
    }
    const emit = (event: string, payload: unknown) => this.emit(event, payload)
    const expo = nativeSide(serviceUrl, storage, note, emit, () => this.state)
    this.context = vm.createContext({
      ...engine,
      worklets: anything(note, worklets, 'worklets'),
      expo: anything(note, expo, 'expo'),
      nativeModuleProxy: expo.modules,
      nativeFabricUIManager: anything(() => {}, this.painter()),
      nativeLoggingHook: (text: string, level: number) => void (level > 1 && this.fail(text)),
      RN$Bridgeless: true,
      RN$registerCallableModule: (name: string, module: () => never) => (this.callable[name] = module),
      RN$LegacyInterop_UIManager_getConstants: () => ({}),
      RN$LegacyInterop_UIManager_getConstantsForViewManager: () => ({ Constants: {}, NativeProps: {} }),
    })
    const bundle = readFileSync(bundleFile, 'utf8')
    const program = bundle.replace(STARTS, '').replace('\n__d(', () => `\n${WORKLETS}\n__d(`)
    vm.runInContext(program, this.context, { filename: 'app.js' })
    const starts = [...bundle.matchAll(STARTS)].map(([, name]) => JSON.parse(name!) as string)
    for (const name of starts) {
      if (name === starts.at(-1)) Object.assign(this.context, lineOf(this))
      this.module(name)
    }
  }

  /** What a module of the app exports. */
  module = <Exports>(name: string) => (this.context as { __r: (name: string) => Exports }).__r(name)

  private fail(text: string): void {
    // The double has no flags, and the app goes by their defaults.
    if (!text.includes('feature flag')) this.errors.push(text)
  }

  /** Takes the views that React draws. As on a phone they are measured only after they were painted. */
  private painter() {
    const copy = (view: View, props = {}, children = view.children): View => ({
      ...view,
      props: { ...view.props, ...props },
      children: [...children],
    })
    return {
      registerEventHandler: (tell: typeof this.tell) => (this.tell = tell),
      createNode: (tag: number, kind: string, _root: number, props: object, fiber: View['fiber']): View =>
        copy({ tag, kind, props: {}, fiber, children: [] }, props),
      cloneNode: (view: View) => copy(view),
      cloneNodeWithNewChildren: (view: View) => copy(view, {}, []),
      cloneNodeWithNewProps: (view: View, props: object) => copy(view, props),
      cloneNodeWithNewChildrenAndProps: (view: View, props: object) => copy(view, props, []),
      createChildSet: (): View[] => [],
      appendChildToSet: (views: View[], view: View) => void views.push(view),
      appendChild: (parent: View, view: View) => (parent.children.push(view), parent),
      completeRoot: (_root: number, views: View[]) => {
        this.views = views
        setTimeout(() => this.measure(), LAYOUT_MS)
      },
    }
  }

  /** No true layout: what fills its parent is as high as the window, all else one row. */
  private measure(): void {
    for (const { tag, kind, props, fiber } of this.find(({ tag }) => !this.measured.has(tag))) {
      this.measured.add(tag)
      const fills = props.flex || props.bottom === 0 || /Scroll|Provider/.test(kind)
      const layout = { x: 0, y: 0, width: 360, height: fills ? 800 : 56 }
      if (props.onLayout) this.tell(fiber, 'topLayout', { layout })
      if (kind === 'RNCSafeAreaProvider')
        this.tell(fiber, 'topInsetsChange', { insets: INSETS, frame: layout })
    }
  }

  private find(fits: (view: View) => boolean, views = this.views): View[] {
    return views.flatMap((view) => [...(fits(view) ? [view] : []), ...this.find(fits, view.children)])
  }

  /** All that is to be read, and what a screen reader says. */
  private textOf = ({ props, children }: View): string =>
    [props.text, props.accessibilityLabel, ...children.map(this.textOf)].filter(Boolean).join(' ')

  text = () => this.views.map(this.textOf).join(' ')

  /** Touches the newest thing that says this. */
  press(name: string): void {
    const canPress = this.find(({ fiber }) => !!fiber.memoizedProps?.onClick)
    const found = canPress.findLast((view) =>
      [view.props.accessibilityLabel, this.textOf(view)].includes(name),
    )
    if (!found) throw new Error(`nothing says "${name}" in: ${this.text().slice(-500)}`)
    this.tell(found.fiber, 'topClick', {})
  }

  private emit(event: string, payload: unknown): void {
    this.callable.RCTDeviceEventEmitter?.().emit?.(event, payload)
  }

  open(): void {
    this.state = 'active'
    this.emit('appStateDidChange', { app_state: this.state })
    this.callable.AppRegistry?.().runApplication?.('main', { rootTag: 1 })
    this.answerVoicePage()
  }

  push(data: object): void {
    this.callable.AppRegistry?.().startHeadlessTask?.(1, 'ReactNativeFirebaseMessagingHeadlessTask', { data })
  }

  /** The hidden page that makes the sound of calls; this one only says that it did as it was told. */
  private answerVoicePage(): void {
    const { voicePage: page } = this.module<{ voicePage: typeof voicePage }>(
      'src/platform/voice/pageVoice.ts',
    )
    const take = (order: string) => {
      const { id } = JSON.parse(order) as { id?: number }
      if (id) soon(() => page.take({ done: id }, take))
    }
    let isThere = false
    page.watch(() => {
      if (page.isWanted() && !isThere) soon(() => page.take({ ready: true }, take))
      isThere = page.isWanted()
    })
  }
}
