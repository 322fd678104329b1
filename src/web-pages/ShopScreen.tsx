import { router } from 'expo-router'
import { useEffect, useRef } from 'react'
import { t } from '@/i18n/text'
import { foreground } from '@/platform/device/foreground'
import { links } from '@/platform/otherApps/links'
import { Icon } from '@/ui/Icon'
import { colors } from '@/ui/theme'
import { useLatest } from '@/ui/useLatest'
import { goTo } from './scriptText'
import {
  classifyShopUrl,
  normalizeShopPath,
  shopBootBaseUrl,
  shopBootHtml,
  shopPageScript,
  WARDROBE_PATH,
} from './shopRules'
import { useWebPage } from './useWebPage'
import { WebPageStage } from './WebPageStage'

const SCRIPT = shopPageScript()

export function ShopScreen({ path: wanted }: { path?: string }) {
  const path = useRef(normalizeShopPath(wanted) ?? '/shop')
  /** The page went out of the app, to pay perhaps. */
  const isOutside = useRef(false)

  const page = useWebPage({
    makeSource: (session) => ({
      html: shopBootHtml({ ...session, path: path.current }),
      baseUrl: shopBootBaseUrl(),
    }),
    classify: (url) => classifyShopUrl(url),
    openAddress: (url, byPage) => {
      const to = classifyShopUrl(url)
      if (to.kind === 'games') page.run(goTo(to.url))
      else if (to.kind === 'app') page.close()
      else if (to.kind === 'external') {
        isOutside.current ||= byPage
        links.open(to.url).catch(() => {
          if (byPage) isOutside.current = false
        })
      }
    },
    onMessage: (message) => {
      if (message.type === 'leave') page.close()
      else if ((message.type === 'ready' || message.type === 'path') && message.path) {
        path.current = message.path
      }
    },
    goHome: () => router.replace('/'),
  })

  const comeBack = useLatest((isActive: boolean) => {
    if (!isActive || !isOutside.current) return
    isOutside.current = false
    path.current = WARDROBE_PATH
    page.reload()
  })
  useEffect(() => foreground.listen(comeBack), [comeBack])

  return (
    <WebPageStage
      page={page}
      icon={<Icon name="shop" size={30} color={colors.accent} />}
      title={t('nav.shop')}
      script={SCRIPT}
      scrollbars={false}
    />
  )
}
