import { isLocalOrigin } from '../../base/origins'

/** What the app's window says to a page that it shows in a frame. */
type FromApp = { tavikFrame: 'start'; script: string; html?: string } | { tavikFrame: 'run'; script: string }

type Page = typeof globalThis & { ReactNativeWebView?: { postMessage(text: string): void } }

/** Under this address the app opens a page of its own, to sign the user in. */
const isBootAddress = () => location.search === '?tavik-app'

function runScript(text: string): void {
  const script = document.createElement('script')
  script.textContent = text
  document.head.append(script)
  script.remove()
}

/** Only the scripts of the app's page matter: it shows nothing. */
function openBootPage(html: string): void {
  const scripts = new DOMParser().parseFromString(html, 'text/html').scripts
  for (const { textContent } of [...scripts]) runScript(textContent)
}

/**
 * Runs the page's content. In a frame of the app's browser build the app is asked first for what has to run
 * before it; whoever else frames the page gets an empty one.
 */
export function startPage(content: () => void): void {
  if (window.parent === window || (globalThis as Page).ReactNativeWebView) {
    content()
    return
  }
  let app: string | null = null
  addEventListener('message', ({ source, origin, data }: MessageEvent<FromApp | null>) => {
    if (source !== window.parent || !isLocalOrigin(origin) || (app !== null && origin !== app)) return
    if (data?.tavikFrame === 'run' && app !== null) runScript(data.script)
    if (data?.tavikFrame !== 'start' || app !== null) return
    app = origin
    ;(globalThis as Page).ReactNativeWebView = {
      postMessage: (text) => window.parent.postMessage({ tavikFrame: 'message', text }, origin),
    }
    runScript(data.script)
    if (!isBootAddress()) content()
    else if (data.html) openBootPage(data.html)
  })
  window.parent.postMessage({ tavikFrame: 'hello' }, '*')
}
