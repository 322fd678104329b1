import { useCallback, useEffect, useState } from 'react'
import { markBootDone } from '@/core/bootGate'
import { nativeSplash } from '@/platform/screen/nativeSplash'
import { lottieView } from '@/platform/views/LottieView'
import { useReduceMotionKnown } from '@/ui/motion/motion'
import { useWaited } from '@/ui/useSettled'
import { BootOverlay } from './BootOverlay'
import { BOOT_TIMING, bootMode, type BootMode } from './bootSplashRules'

nativeSplash.keep()

/** The logo greets once in a run, however often the root layout is built. */
let played = false

function finishBoot(): void {
  played = true
  markBootDone()
}

/** null until the system answered, but no longer than a start can wait. */
function useReduceMotionSoon(): boolean | null {
  const known = useReduceMotionKnown()
  const isLate = useWaited(BOOT_TIMING.reduceMotionWaitMs)
  return known ?? (isLate ? false : null)
}

/** Covers the start until the app is ready: the native splash, and where it can be shown the living logo. */
export function BootSplash({ ready, fromNotification }: { ready: boolean; fromNotification: boolean }) {
  const reduceMotion = useReduceMotionSoon()
  const [mode, setMode] = useState<BootMode | 'gone'>('wait')

  if (mode === 'wait') {
    const settled = bootMode({ played, lottie: lottieView !== null, fromNotification, reduceMotion })
    if (settled !== 'wait') setMode(settled)
  }

  useEffect(() => {
    if (mode === 'anim') nativeSplash.setFade(BOOT_TIMING.nativeFadeMs)
  }, [mode])

  useEffect(() => {
    if (mode !== 'still' || !ready) return
    const frame = requestAnimationFrame(() => {
      nativeSplash.hide()
      finishBoot()
    })
    return () => cancelAnimationFrame(frame)
  }, [mode, ready])

  const giveUp = useCallback(() => {
    nativeSplash.setFade(BOOT_TIMING.gaveUpFadeMs)
    setMode('still')
  }, [])

  const gone = useCallback(() => {
    finishBoot()
    setMode('gone')
  }, [])

  if (mode !== 'anim' || !lottieView) return null
  return <BootOverlay ready={ready} Lottie={lottieView} onGiveUp={giveUp} onGone={gone} />
}
