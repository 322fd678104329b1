import { monotonicNow } from '@/platform/device/monotonic'
import { vibrator } from '@/platform/device/vibrator'

/** The phone's own feedback effects of each moment: the best first, then plainer ones. */
export const ANDROID_PLAN = {
  tap: ['VIRTUAL_KEY'],
  longPress: ['LONG_PRESS'],
  select: ['SEGMENT_TICK', 'CLOCK_TICK'],
  tick: ['CLOCK_TICK'],
  impact: ['KEYBOARD_TAP'],
  success: ['CONFIRM', 'KEYBOARD_TAP'],
  warning: ['REJECT', 'CONTEXT_CLICK'],
  error: ['REJECT', 'LONG_PRESS'],
  toggleOn: ['TOGGLE_ON', 'CLOCK_TICK'],
  toggleOff: ['TOGGLE_OFF', 'CLOCK_TICK'],
  dragStart: ['DRAG_START', 'LONG_PRESS'],
} as const satisfies Record<string, readonly string[]>

export type HapticKind = keyof typeof ANDROID_PLAN

/** Repeats of one kind within this time would melt into one long buzz. */
export const HAPTIC_MIN_GAP_MS = 30

const lastAccepted = new Map<HapticKind, number>()
const failedEffects = new Set<string>()

async function playAndroid(plan: readonly string[]): Promise<void> {
  for (const [index, effect] of plan.entries()) {
    const isLast = index === plan.length - 1
    if (!isLast && failedEffects.has(effect)) continue
    if (await Promise.resolve(vibrator.perform(effect)).catch(() => false)) return
    failedEffects.add(effect)
  }
}

/** Feedback for the moment that the user just felt. Never fails and never waits. */
export function haptic(kind: HapticKind): void {
  const now = monotonicNow()
  if (now - (lastAccepted.get(kind) ?? -Infinity) < HAPTIC_MIN_GAP_MS) return
  lastAccepted.set(kind, now)
  void playAndroid(ANDROID_PLAN[kind] ?? [])
}
