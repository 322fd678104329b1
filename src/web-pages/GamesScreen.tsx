import { router } from 'expo-router'
import { useEffect, useRef, useState } from 'react'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { links } from '@/platform/otherApps/links'
import { Icon } from '@/ui/Icon'
import { useRotation } from '@/ui/motion/rotation'
import { colors } from '@/ui/theme'
import { comingSoon } from '@/ui/toast/toast'
import { bootHtml } from './bootPage'
import { gamesScreenMounted, rememberRoom, roomToResume } from './gamesVisits'
import { gamesPageScript } from './pageScript'
import { goTo } from './scriptText'
import { useWebPage } from './useWebPage'
import { bootBaseUrl, classifyUrl, normalizeGamesPath, rotatesIn } from './webPageRules'
import { WebPageStage } from './WebPageStage'

const SCRIPT = gamesPageScript()
/** Parts of the web app that the app will have one day. */
const PROMISED = /^\/(meet|live|shop)(\/|$)/i

const userId = () => useChat.getState().user?.id

/** `path`: what a link asked for. Without one, the room that was left a moment ago is opened again. */
export function GamesScreen({ path: wanted }: { path?: string }) {
  const asked = normalizeGamesPath(wanted)
  const [first] = useState(() => asked ?? roomToResume(userId()) ?? '/games')
  const path = useRef(first)
  const [isRotating, setRotating] = useState(false)

  const page = useWebPage({
    makeSource: (session) => ({
      html: bootHtml({ ...session, path: path.current }),
      baseUrl: bootBaseUrl(),
    }),
    classify: (url) => classifyUrl(url),
    openAddress: (url) => {
      const to = classifyUrl(url)
      if (to.kind === 'games') page.run(goTo(to.url))
      else if (to.kind === 'app') leave(to.path)
      else if (to.kind === 'external') links.open(to.url).catch(() => {})
    },
    onMessage: (message) => {
      if (message.type === 'leave') leave(message.path)
      else if (message.type === 'ready' || message.type === 'path') {
        if (message.path) path.current = message.path
        setRotating(rotatesIn(path.current))
      }
    },
    onClose: () => rememberRoom(path.current, userId()),
    goHome: () => router.replace('/'),
  })

  function leave(to: string): void {
    if (PROMISED.test(to)) comingSoon()
    page.close()
  }

  useEffect(() => {
    rememberRoom(null)
    return gamesScreenMounted()
  }, [])

  // A link that was tapped while the screen lay lower in the stack.
  const last = useRef(asked)
  const { reload } = page
  useEffect(() => {
    if (!asked || asked === last.current) return
    last.current = asked
    path.current = asked
    reload()
  }, [asked, reload])

  useRotation(page.isFocused && isRotating && page.status === 'ready')

  return (
    <WebPageStage
      page={page}
      icon={<Icon name="gamepad" size={30} color={colors.accent} />}
      title={t('games.title')}
      script={SCRIPT}
      autoplay
    />
  )
}
