import { useEffect, useRef, useSyncExternalStore } from 'react'
import { usePageKey } from '../views/usePageKey'
import { voicePage } from './pageVoice'
import VoicePage, { type VoicePageHandle } from './VoicePage'

const hidden = { position: 'absolute', width: 1, height: 1, opacity: 0 } as const

/** Its handle goes with it: one that outlived the page would keep speaking to that page. */
function HiddenPage({ onLost }: { onLost: () => void }) {
  const page = useRef<VoicePageHandle>(null)
  return (
    <VoicePage
      ref={page}
      report={async (json) => voicePage.take(JSON.parse(json), (order) => page.current?.order(order))}
      dom={{
        useExpoDOMWebView: false,
        mediaPlaybackRequiresUserAction: false,
        containerStyle: hidden,
        onRenderProcessGone: onLost,
      }}
    />
  )
}

/** Holds the page that makes the sound of calls, while there is one. */
export function VoiceHost() {
  const isWanted = useSyncExternalStore(voicePage.watch, voicePage.isWanted)
  const page = usePageKey()
  const onLost = () => {
    page.renew()
    voicePage.lose()
  }
  useEffect(() => voicePage.close, [])
  return isWanted && <HiddenPage key={page.key} onLost={onLost} />
}
