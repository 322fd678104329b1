import type { CallStore } from '@/calls/callState'
import { pause } from '@/core/pause'
import { monotonicNow } from '@/platform/device/monotonic'
import { untilInFront } from '@/platform/device/untilInFront'

const ON_SCREEN_MS = 8000
const READY_MS = 10_000
const POLL_MS = 150

async function until(isSo: () => boolean): Promise<void> {
  const end = monotonicNow() + READY_MS
  while (!isSo() && monotonicNow() < end) await pause(POLL_MS)
}

/** Answers a call whose notice was touched, as soon as the app is there and connected. True once it is on. */
export async function answerWhenReady(getCall: () => CallStore, conversationId: number): Promise<boolean> {
  const rings = () => getCall().incoming?.conversationId === conversationId
  const isReady = () => !rings() || getCall().canAnswer()
  await Promise.race([untilInFront(), pause(ON_SCREEN_MS)])
  await until(isReady)
  if (!rings()) return false
  if (await getCall().acceptIncoming()) return true
  await until(isReady)
  return rings() && getCall().canAnswer() && getCall().acceptIncoming()
}
