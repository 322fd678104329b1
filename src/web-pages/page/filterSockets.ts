import type { EventFilter, FilterState } from './eventFilter'
import { guard, override } from './guard'

type Listener = EventListenerOrEventListenerObject
type Judged = MessageEvent & { __tavikPasses?: boolean }
type Filtered = WebSocket & { __tavikState?: FilterState; __tavikOnMessage?: unknown }
type Wrapped = Listener & { __tavikWrapper?: (this: WebSocket, event: Event) => void }
type Polling = XMLHttpRequest & {
  __tavikPolls?: boolean
  __tavikRead?: { raw: string; text: string }
}

const SOCKET_PATH = '/socket.io/'

/** Stands between the page's listeners and its realtime connection, whichever way that takes. */
export function filterSockets(filter: EventFilter): void {
  /** Several listeners hear one frame, which counts once. */
  function passes(socket: Filtered, event: Judged): boolean {
    if (event.__tavikPasses === undefined) {
      const state = (socket.__tavikState ??= { skip: 0 })
      event.__tavikPasses =
        !socket.url.includes(SOCKET_PATH) ||
        (typeof event.data === 'string' ? filter.passesText(event.data, state) : filter.passesBinary(state))
    }
    return event.__tavikPasses
  }

  function wrapperOf(listener: Wrapped) {
    listener.__tavikWrapper ??= function (event) {
      if (!passes(this, event as Judged)) return
      if (typeof listener === 'function') listener.call(this, event)
      else listener.handleEvent(event)
    }
    return listener.__tavikWrapper
  }

  guard(() => {
    const sockets = WebSocket.prototype
    const own = Object.getOwnPropertyDescriptor(sockets, 'onmessage')
    if (!own?.configurable || !own.set) return
    const { set } = own
    Object.defineProperty(sockets, 'onmessage', {
      configurable: true,
      enumerable: own.enumerable,
      get(this: Filtered) {
        return this.__tavikOnMessage ?? null
      },
      set(this: Filtered, listener: unknown) {
        this.__tavikOnMessage = listener
        set.call(this, typeof listener === 'function' ? wrapperOf(listener as Wrapped) : listener)
      },
    })
  })

  for (const name of ['addEventListener', 'removeEventListener'] as const) {
    guard(() => {
      const original = WebSocket.prototype[name]
      override(
        WebSocket.prototype,
        name,
        function (this: WebSocket, type: string, listener: Wrapped | null, options?: boolean) {
          original.call(this, type, type === 'message' && listener ? wrapperOf(listener) : listener!, options)
        },
      )
    })
  }

  guard(() => filterPolling(filter))
}

function filterPolling(filter: EventFilter): void {
  const requests = XMLHttpRequest.prototype
  const own = Object.getOwnPropertyDescriptor(requests, 'responseText')
  if (!own?.configurable || !own.get) return
  const { get } = own
  const { open } = requests
  const state: FilterState = { skip: 0 }

  override(requests, 'open', function (this: Polling, method: string, url: string, ...rest: []) {
    this.__tavikPolls = method.toUpperCase() === 'GET' && String(url).includes(SOCKET_PATH)
    open.call(this, method, url, ...rest)
  })
  Object.defineProperty(requests, 'responseText', {
    ...own,
    get(this: Polling) {
      const raw = get.call(this) as string
      if (!this.__tavikPolls || this.readyState !== 4 || !raw) return raw
      if (this.__tavikRead?.raw !== raw) {
        this.__tavikRead = { raw, text: filter.filterPayload(state, raw) }
      }
      return this.__tavikRead.text
    },
  })
}
