import { useState } from 'react'
import { lottieView } from '@/platform/views/LottieView'
import { Layer } from '@/ui/layers/layerHost'
import { BootOverlay } from '@/ui/opening/BootOverlay'
import { DevButton, say, Section } from './DevParts'

/** The opening on request: plays its intro, loops for a while and leaves. */
export function SplashSection() {
  const [showing, setShowing] = useState(false)
  const [ready, setReady] = useState(false)
  const show = (alreadyReady: boolean) => {
    setReady(alreadyReady)
    setShowing(true)
    if (!alreadyReady) setTimeout(() => setReady(true), 6000)
  }
  const end = () => setShowing(false)
  return (
    <Section title={say('آغاز برنامه', 'Opening')}>
      <DevButton testID="splash-quick" label={say('کوتاه', 'Quick start')} onPress={() => show(true)} />
      <DevButton testID="splash-slow" label={say('کند', 'Slow start')} onPress={() => show(false)} />
      {showing && lottieView && (
        <Layer onBack={end}>
          <BootOverlay ready={ready} Lottie={lottieView} onGiveUp={end} onGone={end} />
        </Layer>
      )}
    </Section>
  )
}
