import vm from 'node:vm'
import type { WebSocket } from 'ws'
import type { voicePage } from '@/platform/voice/pageVoice'
import type { VoiceOrder } from '@/platform/voice/voiceOrders'
import { appProgram } from './bundle'
import { engine, lineOf, type Run, soon, timersOf, worklets } from './engine'
import { type Answers, anything, nativeSide, type NativeCall, type Storage } from './nativeSide'

interface View {
  tag: number
  kind: string
  props: Record<string, unknown>
  /** React's own record of it, which holds the functions. */
  fiber: { memoizedProps: Record<string, unknown> | null }
  children: View[]
}

/** As the notices' package has it. */
const ACTION_PRESS = 2
/** So late a busy phone tells of measures. */
const LAYOUT_MS = 50
const INSETS = { top: 24, right: 0, bottom: 24, left: 0 }

/** The app's program for phones, over a double of the phone. Its window is closed until `open`. */
export class Phone {
  /** What went wrong in the app, and what it warned of. */
  readonly errors: string[] = []
  readonly calls: NativeCall[] = []
  readonly answers: Answers = {}
  /** So long whatever goes over its line takes, each way. Changed while something is on its way, that may be overtaken. */
  delayMs = 0
  isOver = false
  readonly lines = new Set<WebSocket>()
  private views: View[] = []
  private readonly measured = new Set<number>()
  private readonly callable: Record<string, () => Record<string, Run>> = {}
  private state = 'background'
  private closeVoicePage = () => {}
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
    const expo = nativeSide(serviceUrl, storage, note, this.emit, () => this.state, this.answers)
    this.context = vm.createContext({
      ...engine,
      ...timersOf(this),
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
    const { script, starts } = appProgram()
    script.runInContext(this.context)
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

  /** Touches the newest thing that says this. Before it lifts the finger may move, by so many px downwards. */
  press(name: string, moved = 0): void {
    const canPress = this.find(({ fiber }) => !!fiber.memoizedProps?.onClick)
    const found = canPress.findLast((view) =>
      [view.props.accessibilityLabel, view.props.placeholder, this.textOf(view)].includes(name),
    )
    if (!found) throw new Error(`nothing says "${name}"`)
    this.touch(found, moved)
  }

  private touch({ tag, fiber }: View, moved: number): void {
    const timestamp = performance.now()
    // Each thing has a place of its own.
    const place = { pageX: 20, pageY: 100 * tag, locationX: 5, locationY: 5 }
    const touch = { identifier: 0, target: 1, ...place, timestamp }
    this.tell(fiber, 'topTouchStart', { ...touch, touches: [touch], changedTouches: [touch] })
    const end = { ...touch, pageY: place.pageY + moved }
    if (moved) this.tell(fiber, 'topTouchMove', { ...end, touches: [end], changedTouches: [end] })
    this.tell(fiber, 'topTouchEnd', { ...end, touches: [], changedTouches: [end] })
  }

  /** Holds a finger on the newest thing with these words in its name, as a screen reader does. */
  hold(words: string): void {
    const canHold = this.find(({ props }) => !!props.accessibilityActions)
    const found = canHold.findLast(({ props }) => String(props.accessibilityLabel).includes(words))
    if (!found) throw new Error(`nothing to hold says "${words}"`)
    this.tell(found.fiber, 'topAccessibilityAction', { actionName: 'longpress' })
  }

  private fieldOf(name: string): View {
    const fields = this.find(({ kind }) => kind === 'AndroidTextInput')
    const field = fields.findLast(({ props }) => [props.accessibilityLabel, props.placeholder].includes(name))
    if (!field) throw new Error(`no field "${name}"`)
    return field
  }

  /** Writes into the newest field of this name. */
  type(name: string, text: string): void {
    const { fiber, tag } = this.fieldOf(name)
    this.tell(fiber, 'topChange', { text, eventCount: 1, target: tag })
  }

  /** Brings the keyboard up, for the newest field of this name. */
  focus(name: string): void {
    const { fiber, tag } = this.fieldOf(name)
    this.tell(fiber, 'topFocus', { target: tag })
    this.emit('keyboardDidShow', { endCoordinates: { screenX: 0, screenY: 500, width: 360, height: 300 } })
  }

  /** The system tells the app something. */
  readonly emit = (event: string, payload: unknown): void =>
    void this.callable.RCTDeviceEventEmitter?.().emit?.(event, payload)

  open(): void {
    this.turn('active')
    this.callable.AppRegistry?.().runApplication?.('main', { rootTag: 1 })
    this.answerVoicePage()
  }

  /** Another app, or a question of the system, comes in front. */
  leave = () => this.turn('background')
  comeBack = () => this.turn('active')
  isOpen = () => this.state === 'active'

  /** The phone's own key. */
  back = () => this.emit('hardwareBackPress', null)

  /** The user swipes the app away: its window goes, and the program runs on while a notice of a call stands. */
  swipeAway(): void {
    this.leave()
    ;(this.context as { RN$stopSurface: Run }).RN$stopSurface(1)
    this.closeVoicePage()
  }

  private turn(state: 'active' | 'background'): void {
    this.state = state
    this.emit('appStateDidChange', { app_state: state })
  }

  /** The system ends the program. Another one can begin with what it has stored. */
  end(): void {
    this.isOver = true
    for (const line of this.lines) line.terminate()
  }

  push(data: object): void {
    this.startTask('ReactNativeFirebaseMessagingHeadlessTask', { data })
  }

  /** Answers on a call's notice, while the app is not on the screen. */
  answerNotice(conversationId: number): void {
    const notification = { id: `ring-${conversationId}`, data: { conversationId: String(conversationId) } }
    const detail = { notification, pressAction: { id: 'answer' } }
    this.startTask('app.notifee.notification-event', { type: ACTION_PRESS, detail })
  }

  private startTask(name: string, data: object): void {
    this.callable.AppRegistry?.().startHeadlessTask?.(1, name, data)
  }

  /** The hidden page that makes the sound of calls; this one only says that it did as it was told. */
  private answerVoicePage(): void {
    const { voicePage: page } = this.module<{ voicePage: typeof voicePage }>(
      'src/platform/voice/pageVoice.ts',
    )
    const take = (order: string) => {
      const { name, args, camera, id } = JSON.parse(order) as VoiceOrder
      this.calls.push({ name: `${camera ? 'CameraPage' : 'VoicePage'}.${name}`, args })
      if (id) soon(() => page.take({ done: id }, take))
    }
    let isThere = false
    const look = () => {
      if (page.isWanted() && !isThere) soon(() => page.take({ ready: true }, take))
      isThere = page.isWanted()
    }
    this.closeVoicePage = page.watch(look)
    look()
  }
}
