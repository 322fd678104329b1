import assert from 'node:assert/strict'
import { answer, callers, ring } from './callSteps'
import type { BrowserTest, TestContext } from './harness'

async function showCameras(context: TestContext): Promise<void> {
  const [omid, sara] = await callers(context, 'omid', 'sara')
  await ring(omid, 'سارا محمدی', [sara])
  await answer(sara)
  await omid.hears(sara)

  for (const caller of [omid, sara]) await caller.page.evaluate(() => desk.calls().toggleCamera())
  await Promise.all([omid.sees(sara), sara.sees(omid)])
  const state = await omid.page.evaluate(() => desk.calls())
  assert.ok(state.camOn && !state.camBusy)
  assert.equal(state.camAspect, 1.333)

  context.service.control.cutSockets({ user: 'sara' })
  await omid.hears(sara)
  await Promise.all([omid.sees(sara), sara.sees(omid)])

  await omid.page.evaluate(() => desk.calls().toggleCamera())
  await sara.seesNothingOf(omid)
  await omid.sees(sara)
  await sara.page.evaluate(() => desk.calls().hangUp())
  await omid.seesNothingOf(sara)
}

export const tests: BrowserTest[] = [
  { name: 'cameras are seen by the other, also after a lost line, until they are off', run: showCameras },
]
