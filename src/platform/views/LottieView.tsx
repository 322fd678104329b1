import Lottie, { type AnimationObject } from 'lottie-react-native'
import { useImperativeHandle, useRef } from 'react'
import { UIManager } from 'react-native'
import type { LottieViewProps, LottieViewType } from './lottieTypes'

function LottieView({ ref, source, width, height, onLoaded, onFailed, onFinished }: LottieViewProps) {
  const view = useRef<Lottie>(null)
  useImperativeHandle(ref, () => ({ play: (from, to) => view.current?.play(from, to) }))
  return (
    <Lottie
      ref={view}
      source={source as AnimationObject}
      style={{ width, height }}
      autoPlay={false}
      loop={false}
      resizeMode="contain"
      enableSafeModeAndroid
      onAnimationLoaded={onLoaded}
      onAnimationFailure={onFailed}
      onAnimationFinish={(cancelled) => {
        if (!cancelled) onFinished()
      }}
    />
  )
}

function isBuiltIn(): boolean {
  try {
    return UIManager.hasViewManagerConfig('LottieAnimationView')
  } catch {
    return false
  }
}

/** null in a build without the native view. */
export const lottieView: LottieViewType | null = isBuiltIn() ? LottieView : null
