import type { ComponentType, Ref } from 'react'

export interface LottiePlayer {
  /** Plays the frames once; onFinished tells when the last one is shown. */
  play(from: number, to: number): void
}

export interface LottieViewProps {
  ref?: Ref<LottiePlayer>
  /** The parsed animation file. */
  source: object
  width: number
  height: number
  onLoaded(): void
  onFailed(): void
  onFinished(): void
}

export type LottieViewType = ComponentType<LottieViewProps>
