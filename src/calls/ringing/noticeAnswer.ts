import type { CallStore } from '@/calls/callState'
import { pause } from '@/core/pause'
import { foreground } from '@/platform/device/foreground'

const ON_SCREEN_MS = 8000
const READY_MS = 10_000
const POLL_MS = 150

function untilOnScreen(): Promise<void> {
  if (foreground.isActive()) return Promise.resolve()
  return new Promise((resolve) => {
    const done = () => {
      clearTimeout(timer)
      unlisten()
      resolve()
    }
    const timer = setTimeout(done, ON_SCREEN_MS)
    const unlisten = foreground.listen((active) => {
      if (active) done()
    })
  })
}

async function until(isSo: () => boolean): Promise<void> {
  const end = Date.now() + READY_MS
  while (!isSo() && Date.now() < end) await pause(POLL_MS)
}

/** Answers a call whose notice was touched, as soon as the app is there and connected. True once it is on. */
export async function answerWhenReady(getCall: () => CallStore, conversationId: number): Promise<boolean> {
  const rings = () => getCall().incoming?.conversationId === conversationId
  const isReady = () => !rings() || getCall().canAnswer()
  await untilOnScreen()
  await until(isReady)
  if (!rings()) return false
  if (await getCall().acceptIncoming()) return true
  await until(isReady)
  return rings() && getCall().canAnswer() && getCall().acceptIncoming()
}
