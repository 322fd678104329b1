import { guard } from './guard'
import { postToApp } from './postToApp'

const LONGEST_COPY = 4000

/** Keeps the page on its own paths; whatever leads elsewhere becomes a message to the app. */
export function pathFence(stays: (path: string) => boolean): void {
  const resolve = (address: string | URL) => new URL(address, location.href)

  /** Where an address leads, when that is out of the page. */
  function exit(address: string | URL): URL | null {
    try {
      const url = resolve(address)
      return url.origin !== location.origin || !stays(url.pathname) ? url : null
    } catch {
      return null
    }
  }

  guard(() => {
    for (const name of ['pushState', 'replaceState'] as const) {
      const change = history[name].bind(history)
      history[name] = (state: unknown, unused: string, address?: string | URL | null) => {
        const out = address == null ? null : exit(address)
        if (out) {
          postToApp({ type: 'leave', url: out.href, path: out.pathname })
          return
        }
        change(state, unused, address)
        postToApp({ type: 'path', path: location.pathname })
      }
    }
    addEventListener('popstate', () => {
      const path = location.pathname
      if (stays(path)) postToApp({ type: 'path', path })
      else postToApp({ type: 'leave', url: location.href, path })
    })
  })

  guard(() => {
    window.open = (address) => {
      guard(() => {
        if (address) postToApp({ type: 'open', url: resolve(address).href })
      })
      return null
    }
  })

  guard(copyThroughApp)
}

function copyThroughApp(): void {
  const writeText = (text: unknown) => {
    postToApp({ type: 'copy', text: String(text ?? '').slice(0, LONGEST_COPY) })
    return Promise.resolve()
  }
  // Some web views have none.
  const clipboard = (navigator as Partial<Navigator>).clipboard
  if (clipboard) {
    Object.defineProperty(clipboard, 'writeText', { value: writeText, configurable: true })
    return
  }
  const readText = () => Promise.reject(new DOMException('', 'NotAllowedError'))
  Object.defineProperty(navigator, 'clipboard', { value: { writeText, readText }, configurable: true })
}
