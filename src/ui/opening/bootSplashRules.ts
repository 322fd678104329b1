export const SPLASH_IMAGE_DP = 174
/** Share of the native splash image's width that the cat takes. */
export const SPLASH_CAT_FRAC = 0.62

type Frames = readonly [from: number, to: number]

export const LOGO = {
  w: 800,
  h: 480,
  fps: 60,
  catW: 285.7,
  intro: [0, 110] as Frames,
  loop: [110, 290] as Frames,
}

export const INTRO_MS = ((LOGO.intro[1] - LOGO.intro[0]) / LOGO.fps) * 1000

export const BOOT_TIMING = {
  nativeFadeMs: 100,
  introAfterHideMs: 220,
  lateMs: 4000,
  reduceMotionWaitMs: 300,
  graceMs: 1000,
  fadeOutMs: 320,
  gaveUpFadeMs: 400,
}

/** The view in which the animation's first frame shows the cat exactly as large as the native image does. */
export function bootBox(imageWidth = SPLASH_IMAGE_DP): { width: number; height: number } {
  const k = (imageWidth * SPLASH_CAT_FRAC) / LOGO.catW
  return { width: LOGO.w * k, height: LOGO.h * k }
}

export type BootMode = 'wait' | 'still' | 'anim'

interface BootFacts {
  played: boolean
  lottie: boolean
  fromNotification: boolean
  /** null until the system has answered. */
  reduceMotion: boolean | null
}

export function bootMode({ played, lottie, fromNotification, reduceMotion }: BootFacts): BootMode {
  if (played || !lottie || fromNotification) return 'still'
  if (reduceMotion === null) return 'wait'
  return reduceMotion ? 'still' : 'anim'
}

/** When the intro, handed over at t, counts as over even if nothing reported its end. */
export function introOverBy(t: number): number {
  return t + BOOT_TIMING.introAfterHideMs + INTRO_MS + BOOT_TIMING.graceMs
}
