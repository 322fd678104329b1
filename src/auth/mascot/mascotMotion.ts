import { useEffect } from 'react'
import {
  cancelAnimation,
  useSharedValue,
  withDelay,
  withRepeat,
  withSequence,
  withSpring,
  withTiming,
} from 'react-native-reanimated'
import { foreground } from '@/platform/device/foreground'
import { easing, overshoot, spring, useReduceMotion } from '@/ui/motion/motion'
import { IDLE_MASCOT, type MascotController, type MascotState } from './mascotController'
import {
  BLINK_OPEN_MS,
  BLINK_PERIOD_MS,
  BLINK_SCALE,
  BLINK_SHUT_MS,
  CENTER,
  FLOAT_DP,
  FLOAT_MS,
  GLANCE_HOLD_MS,
  glanceLook,
  glanceWait,
  type Look,
  type MascotMode,
  PAW_HIDDEN,
  pawsFor,
} from './mascotRules'

const PAW_FADE = { duration: 180 }
const PAW_SLIDE = { duration: 420, easing: overshoot(1.4) }
const SQUINT = { duration: 160, easing: easing.standard }

/** Floats and blinks for as long as it is shown. */
export function useIdleMotion() {
  const reduceMotion = useReduceMotion()
  const floatY = useSharedValue(0)
  const blink = useSharedValue(1)

  useEffect(() => {
    if (reduceMotion) return
    floatY.set(
      withRepeat(withTiming(-FLOAT_DP, { duration: FLOAT_MS / 2, easing: easing.accelDecel }), -1, true),
    )
    blink.set(
      withRepeat(
        withSequence(
          withDelay(
            BLINK_PERIOD_MS - BLINK_SHUT_MS - BLINK_OPEN_MS,
            withTiming(BLINK_SCALE, { duration: BLINK_SHUT_MS }),
          ),
          withTiming(1, { duration: BLINK_OPEN_MS }),
        ),
        -1,
      ),
    )
    return () => {
      cancelAnimation(floatY)
      cancelAnimation(blink)
      floatY.set(0)
      blink.set(1)
    }
  }, [reduceMotion, floatY, blink])

  return { floatY, blink }
}

/** Now and then a look to one side, while the app is in front. Returns the way to end it. */
function glanceAround(size: number, show: (look: Look | null) => void): () => void {
  let timer: ReturnType<typeof setTimeout>
  const wait = () => {
    timer = setTimeout(glance, glanceWait(Math.random()))
  }
  const glance = () => {
    if (!foreground.isActive()) return wait()
    show(glanceLook(Math.random() < 0.5 ? -1 : 1, 0.3 + 0.5 * Math.random(), size))
    timer = setTimeout(() => {
      show(null)
      wait()
    }, GLANCE_HOLD_MS)
  }
  wait()
  return () => clearTimeout(timer)
}

/** Turns what the controller tells into eyes, head and paws on their way. */
export function useMascotPose(controller: MascotController | null, size: number, reportBox: () => void) {
  const reduceMotion = useReduceMotion()
  const blinkOn = useSharedValue(1)
  const ex = useSharedValue(0)
  const ey = useSharedValue(0)
  const hx = useSharedValue(0)
  const hr = useSharedValue(0)
  const pawL = useSharedValue(PAW_HIDDEN)
  const pawR = useSharedValue(PAW_HIDDEN)
  const pawOp = useSharedValue(0)
  const sqL = useSharedValue(1)
  const sqR = useSharedValue(1)

  useEffect(() => {
    let shownMode: MascotMode | null = null
    let focusId: string | null = null
    let glance: Look | null = null

    const strike = (mode: MascotMode) => {
      shownMode = mode
      const pose = pawsFor(mode)
      pawOp.set(withTiming(pose.pawsShown ? 1 : 0, PAW_FADE))
      pawL.set(withTiming(pose.pawL, PAW_SLIDE))
      pawR.set(withTiming(pose.pawR, PAW_SLIDE))
      sqL.set(withTiming(pose.eyeL, SQUINT))
      sqR.set(withTiming(pose.eyeR, SQUINT))
      blinkOn.set(mode === 'look' ? 1 : 0)
    }

    const apply = ({ mode, look }: MascotState) => {
      if (mode !== shownMode) strike(mode)
      const target = look ?? glance ?? CENTER
      ex.set(withSpring(target.ex, spring.expressive))
      ey.set(withSpring(target.ey, spring.expressive))
      hx.set(withSpring(target.hx, spring.expressive))
      hr.set(withSpring(target.hr, spring.expressive))
    }

    const follow = (state: MascotState) => {
      const before = focusId
      focusId = state.focusId
      apply(state)
      if (focusId !== null && focusId !== before) reportBox()
    }

    const now = () => controller?.state() ?? IDLE_MASCOT
    const unsubscribe = controller?.subscribe(follow)
    follow(now())
    const endGlances = reduceMotion
      ? undefined
      : glanceAround(size, (look) => {
          glance = look
          apply(now())
        })
    return () => {
      unsubscribe?.()
      endGlances?.()
    }
  }, [controller, reduceMotion, size, reportBox, blinkOn, ex, ey, hx, hr, pawL, pawR, pawOp, sqL, sqR])

  return { blinkOn, ex, ey, hx, hr, pawL, pawR, pawOp, sqL, sqR }
}
