import { type CSSProperties, useEffect, useImperativeHandle, useRef } from 'react'
import type { WebPageProps } from './webPageTypes'

// The page runs in a frame on the service's own origin. Each page there loads a small bridge, which asks
// this window for what has to run before the content, and passes messages on.

/** From the bridge. `message`: a text that the page posted. */
type FromFrame = { tavikFrame: 'hello' } | { tavikFrame: 'message'; text: string }
/** To the bridge. `html`: only for the address under which the first page stands. */
type ToFrame = { tavikFrame: 'start'; script: string; html?: string } | { tavikFrame: 'run'; script: string }

/** An address that the page wanted to open; it waits for an answer. */
interface Wanted {
  tavikGo: string
  replace: boolean
}

const ESCAPE = 'escape'

/**
 * A frame asks nobody before it goes elsewhere, so each way out is held back and asked for. It also keeps the
 * keys that are pressed in it, the app's back key among them.
 */
const ASK_FIRST = `(() => {
  if (!window.navigation) return
  let allowed = ''
  window.__tavikGo = (url, replace) => {
    allowed = url
    replace ? location.replace(url) : location.assign(url)
  }
  navigation.addEventListener('navigate', (event) => {
    const { url, sameDocument } = event.destination
    if (sameDocument || !event.cancelable || url === allowed) return
    event.preventDefault()
    const wanted = { tavikGo: url, replace: event.navigationType === 'replace' }
    ReactNativeWebView.postMessage(JSON.stringify(wanted))
  })
  addEventListener('keydown', (event) => {
    if (event.key === 'Escape' && event.isTrusted && !event.defaultPrevented) ReactNativeWebView.postMessage('${ESCAPE}')
  })
})();`

/** No window, download or dialog of its own, and no way to move the app's page. */
const SANDBOX = 'allow-scripts allow-same-origin allow-forms'

/** The bridge speaks while its page loads; whoever is silent after that has none. */
const HELLO_MS = 1500

function readWanted(text: string): Wanted | null {
  if (!text.startsWith('{"tavikGo"')) return null
  try {
    const { tavikGo, replace } = JSON.parse(text) as Partial<Wanted>
    return typeof tavikGo === 'string' ? { tavikGo, replace: replace === true } : null
  } catch {
    return null
  }
}

export function WebPage(props: WebPageProps) {
  const frame = useRef<HTMLIFrameElement>(null)
  const latest = useRef(props)
  const { origin } = new URL(props.baseUrl)

  const send = (message: ToFrame) => frame.current?.contentWindow?.postMessage(message, origin)
  const run = (script: string) => send({ tavikFrame: 'run', script })
  useImperativeHandle(props.ref, () => ({ run }))

  useEffect(() => {
    latest.current = props
  })

  const greeted = useRef(false)
  const silence = useRef<ReturnType<typeof setTimeout>>(undefined)
  const loaded = () => {
    clearTimeout(silence.current)
    silence.current = setTimeout(() => {
      if (!greeted.current) latest.current.onFail()
      greeted.current = false
    }, HELLO_MS)
  }

  useEffect(() => {
    let booted = false

    function open({ tavikGo: url, replace }: Wanted): void {
      if (latest.current.mayLoad(url)) run(`__tavikGo(${JSON.stringify(url)}, ${replace})`)
    }

    function hear({ source, origin: sender, data }: MessageEvent<FromFrame | null>): void {
      if (source !== frame.current?.contentWindow || sender !== origin) return
      if (data?.tavikFrame === 'hello') {
        greeted.current = true
        const { script, html } = latest.current
        send({ tavikFrame: 'start', script: ASK_FIRST + script, ...(!booted && { html }) })
        booted = true
      } else if (data?.tavikFrame === 'message' && typeof data.text === 'string') {
        const wanted = readWanted(data.text)
        if (wanted) open(wanted)
        else if (data.text === ESCAPE) window.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }))
        else latest.current.onMessage(data.text, sender)
      }
    }

    window.addEventListener('message', hear)
    return () => {
      window.removeEventListener('message', hear)
      clearTimeout(silence.current)
    }
    // The frame lives as long as this view.
    // eslint-disable-next-line react-hooks/exhaustive-deps
  }, [])

  return (
    <iframe
      ref={frame}
      src={props.baseUrl}
      sandbox={SANDBOX}
      title={props.title}
      onLoad={loaded}
      style={fill}
    />
  )
}

const fill: CSSProperties = { flex: 1, width: '100%', height: '100%', border: 0 }
