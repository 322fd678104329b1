import { useIsFocused } from 'expo-router'
import { useCallback, useEffect, useRef, useState } from 'react'
import { getAuthToken } from '@/core/session/accountTokens'
import { getLang } from '@/i18n/langState'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { clipboard } from '@/platform/otherApps/clipboard'
import { backKey } from '@/platform/screen/backKey'
import type { WebPageHandle } from '@/platform/views/webPageTypes'
import { goBackOr } from '@/ui/leaveScreen'
import { toast } from '@/ui/toast/toast'
import { useLatest } from '@/ui/useLatest'
import { type BootOptions, FORGET_SESSION_JS } from './bootPage'
import { messageFrom, type PageMessage } from './pageMessageRules'
import { BACK_JS } from './pageScript'
import { pageOpened } from './pageSweep'
import type { UrlClass } from './webPageRules'

export const SLOW_MS = 12_000
export const GIVE_UP_MS = 60_000
export const BACK_ANSWER_MS = 600

interface PageSource {
  html: string
  baseUrl: string
}

/** What one kind of page does in its own way. */
interface PageKind {
  /** The page that hands over the session; null when there is nothing to show. */
  makeSource: (session: Pick<BootOptions, 'token' | 'user' | 'lang'>) => PageSource | null
  classify: (url: string) => UrlClass
  /** An address that the page may not open itself. `byPage`: it was about to go there. */
  openAddress: (url: string, byPage: boolean) => void
  onMessage: (message: PageMessage) => void
  /** Called once, when the screen begins to close. */
  onClose?: () => void
  /** Where to go when no screen lies below. */
  goHome: () => void
}

function sourceNow({ makeSource }: PageKind): PageSource | null {
  const token = getAuthToken()
  const { user } = useChat.getState()
  return token && user ? makeSource({ token, user, lang: getLang() }) : null
}

export type WebPage = ReturnType<typeof useWebPage>

/** A web page of the service as a screen: its loading, its messages, the back key and its end. */
export function useWebPage(kind: PageKind) {
  const isFocused = useIsFocused()
  const view = useRef<WebPageHandle>(null)
  const [source, setSource] = useState(() => sourceNow(kind))
  const [load, setLoad] = useState(0)
  const [status, setStatus] = useState<'loading' | 'ready' | 'error'>('loading')
  const [isSlow, setSlow] = useState(false)
  const [closing, setClosing] = useState<'seen' | 'covered' | null>(null)
  const closed = useRef(false)
  const backTimer = useRef<ReturnType<typeof setTimeout>>(undefined)

  const run = useCallback((script: string) => view.current?.run(script), [])
  const fail = useCallback(() => setStatus('error'), [])

  const close = useLatest(() => {
    if (closed.current) return
    closed.current = true
    kind.onClose?.()
    run(FORGET_SESSION_JS)
    setClosing(isFocused ? 'seen' : 'covered')
  })

  const reload = () => {
    setSource(sourceNow(kind))
    setLoad(load + 1)
    setStatus('loading')
    setSlow(false)
  }

  const leave = useLatest(() => goBackOr(kind.goHome))
  useEffect(() => {
    // Going back from below another screen would close that one.
    if (closing && isFocused) leave()
  }, [closing, isFocused, leave])

  useEffect(() => {
    if (source) return
    toast(t('call.notConnected'))
    close()
  }, [source, close])

  useEffect(() => {
    if (status !== 'loading') return
    const slow = setTimeout(() => setSlow(true), SLOW_MS)
    const failed = setTimeout(fail, GIVE_UP_MS)
    return () => {
      clearTimeout(slow)
      clearTimeout(failed)
    }
  }, [status, load, fail])

  const onBack = useLatest(() => {
    if (status !== 'ready') close()
    else if (backTimer.current === undefined) {
      backTimer.current = setTimeout(close, BACK_ANSWER_MS)
      run(BACK_JS)
    }
  })
  useEffect(() => {
    if (!isFocused) return
    return backKey.listen(() => {
      onBack()
      return true
    })
  }, [isFocused, onBack])

  useEffect(() => {
    const gone = pageOpened()
    return () => {
      clearTimeout(backTimer.current)
      gone()
    }
  }, [])

  function openAddress(url: string, byPage: boolean): void {
    if (!closed.current) kind.openAddress(url, byPage)
  }

  function answerBack(isHandled: boolean): void {
    if (backTimer.current === undefined) return
    clearTimeout(backTimer.current)
    backTimer.current = undefined
    if (!isHandled) close()
  }

  function onMessage(text: string, sender: string): void {
    const message = messageFrom(sender, text)
    if (!message || closed.current) return
    if (message.type === 'boot-failed') fail()
    else if (message.type === 'back') answerBack(message.handled)
    else if (message.type === 'copy') clipboard.copy(message.text).catch(() => {})
    else if (message.type === 'open') openAddress(message.url, false)
    else {
      if (message.type === 'ready') setStatus('ready')
      kind.onMessage(message)
    }
  }

  /** Only the page's own addresses load in it; what else it wants is opened elsewhere. */
  function mayLoad(url: string): boolean {
    const to = kind.classify(url)
    if (to.kind === 'local' || (to.kind === 'games' && to.sameOrigin)) return true
    // The web view waits for the answer.
    if (to.kind !== 'blocked') setTimeout(() => openAddress(url, true), 0)
    return false
  }

  function mayStart(url: string): boolean {
    const to = kind.classify(url)
    if (to.kind !== 'app' && to.kind !== 'external') return true
    openAddress(url, true)
    return false
  }

  return {
    status,
    isSlow,
    isFocused,
    close,
    reload,
    run,
    /** Closed while another screen covers it, the page has nothing more to do. */
    view: source && closing !== 'covered' ? { ref: view, ...source } : null,
    /** Each load is a page of its own. */
    load,
    events: {
      onMessage,
      mayLoad,
      mayStart,
      onOpenWindow: (url: string) => openAddress(url, false),
      onFail: fail,
    },
  }
}
