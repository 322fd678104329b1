import type { AnimationItem } from 'lottie-web'
import lottie from 'lottie-web/build/player/lottie_light'
import { useEffect, useEffectEvent, useImperativeHandle, useRef } from 'react'
import type { LottieViewProps, LottieViewType } from './lottieTypes'

/** The package's own browser view fetches a program from a foreign host; this one draws with what is here. */
function LottieView({ ref, source, width, height, onLoaded, onFailed, onFinished }: LottieViewProps) {
  const box = useRef<HTMLDivElement>(null)
  const shown = useRef<AnimationItem | null>(null)
  const loaded = useEffectEvent(onLoaded)
  const failed = useEffectEvent(onFailed)
  const finished = useEffectEvent(onFinished)

  useImperativeHandle(ref, () => ({
    play: (from, to) => shown.current?.playSegments([from, to], true),
  }))

  useEffect(() => {
    if (!box.current) return
    const animation = lottie.loadAnimation({
      container: box.current,
      renderer: 'svg',
      loop: false,
      autoplay: false,
      // The player writes into what it is given.
      animationData: structuredClone(source),
    })
    shown.current = animation
    animation.addEventListener('DOMLoaded', () => loaded())
    animation.addEventListener('data_failed', () => failed())
    animation.addEventListener('error', () => failed())
    animation.addEventListener('complete', () => finished())
    return () => animation.destroy()
  }, [source])

  return <div ref={box} style={{ width, height }} />
}

export const lottieView: LottieViewType | null = LottieView
