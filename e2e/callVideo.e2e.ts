/*
 * Runs calls between two signed-in pages and checks what each really hears and sees, by relay, on
 * LiveKit and on the way between them. The service is told where to hold calls, and a page's own
 * engine statistics tell when it has arrived. Most tests wait for a voice before they touch
 * anything else, since silence or a missing picture proves something only once the call is up.
 */
import assert from 'node:assert/strict'
import type { Caller } from './caller'
import { allHearEachOther, answer, callers, ring } from './callSteps'
import type { BrowserTest, TestContext } from './harness'

/**
 * Comes on top of the silence measured without a move: with 120 ms as usual, a move must stay
 * below 620 ms.
 */
const MOST_SILENT_MS = 500
/** A busy machine holds sound up by itself, but not at every move. */
const MOVES = 3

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

  // Nobody touches a camera after the cut, so the pictures must come back by themselves. The
  // earlier wait emptied its set of seen pictures, so five different ones are needed again.
  context.service.control.cutSockets({ user: 'sara' })
  await omid.hears(sara)
  await Promise.all([omid.sees(sara), sara.sees(omid)])

  await omid.page.evaluate(() => desk.calls().toggleCamera())
  await sara.seesNothingOf(omid)
  await omid.sees(sara)
  await sara.page.evaluate(() => desk.calls().hangUp())
  await omid.seesNothingOf(sara)
}

/**
 * The relay reports itself as 'sio'. A page without statistics yet just goes on waiting, and
 * without a timeout Playwright's default holds.
 */
const isOn = (engine: 'lk' | 'relay', callers: Caller[], timeout?: number) =>
  Promise.all(
    callers.map(({ page }) =>
      page.waitForFunction((via) => desk.calls().engineStats()?.via === via, engine === 'lk' ? 'lk' : 'sio', {
        timeout,
      }),
    ),
  )

/**
 * The app gives up a room that it can't enter within 6 s, and a busy machine may take longer: then the call,
 * which goes on by the relay, is sent there once more.
 */
async function reachLiveKit({ service }: TestContext, ...callers: Caller[]): Promise<void> {
  // With MOVES at 3 this makes two tries of 10 s, each followed by another request. The last wait
  // catches nothing, so a call that still isn't there fails the test.
  for (let tries = 1; tries < MOVES; tries += 1) {
    if (await isOn('lk', callers, 10_000).catch(() => null)) return
    await service.control.holdCallsOn({ on: 'lk' })
  }
  await isOn('lk', callers)
}

async function moveTo(on: 'lk' | 'relay', context: TestContext, ...callers: Caller[]): Promise<void> {
  await context.service.control.holdCallsOn({ on })
  await (on === 'lk' ? reachLiveKit(context, ...callers) : isOn(on, callers))
}

async function callOnLiveKit(context: TestContext): Promise<void> {
  await context.service.control.holdCallsOn({ on: 'lk' })
  const [omid, sara] = await callers(context, 'omid', 'sara')
  // Muted before the call begins, so that the mute has to hold from the first sound on.
  await omid.page.evaluate(() => desk.calls().toggleMute())
  await ring(omid, 'سارا محمدی', [sara])
  await answer(sara)
  await omid.hears(sara)
  await sara.hearsNothingOf(omid)
  await omid.page.evaluate(() => desk.calls().toggleMute())
  await sara.hears(omid)
  await reachLiveKit(context, omid, sara)

  await omid.page.evaluate(() => desk.calls().toggleCamera())
  await sara.sees(omid)
  await omid.page.evaluate(() => desk.calls().toggleCamera())
  await sara.seesNothingOf(omid)

  await omid.page.evaluate(() => desk.calls().toggleShare())
  const omidId = await omid.userId()
  await sara.page.waitForFunction((id) => desk.video().lkSharers.includes(id), omidId)
  // A share is only listed at first: no picture may arrive before sara chooses to watch it.
  assert.equal(await sara.page.evaluate((id) => desk.video().frames[id], omidId), undefined)
  await sara.page.evaluate((id) => desk.watchStream(id), omidId)
  await sara.sees(omid)
  assert.ok(await sara.page.evaluate((id) => desk.video().sizes[id]?.screen, omidId))
  await omid.page.evaluate(() => desk.calls().toggleShare())
  await sara.seesNothingOf(omid)

  await sara.page.evaluate((id) => desk.prefs().setVolume(id, 0), omidId)
  await sara.hearsNothingOf(omid)
  await sara.page.evaluate((id) => desk.prefs().setVolume(id, 100), omidId)
  await sara.hears(omid)

  context.service.control.endLiveKit({ user: 'omid' })
  // A gap of 50 ms is enough to show that the line really broke. Without this wait, the next check
  // could pass on sound from before the break.
  await sara.hearsNothingOf(omid, 50)
  await allHearEachOther(omid, sara)
}

/** The app's 6 s for entering a room last 18, which is enough on a busy machine, too. */
const slowDown = ({ page }: Caller) =>
  page.evaluate(() => {
    // Kept aside, as the replacement below must still read the real clock: 18 s after the start it
    // gives start + 6 s.
    const { now } = Date
    const start = now()
    Date.now = () => start + Math.floor((now() - start) / 3)
  })

/** Who has no way to the room is heard by nobody, and both are told, until the relay carries the call. */
async function loseTheWay(context: TestContext): Promise<void> {
  await context.service.control.holdCallsOn({ on: 'lk' })
  const [omid, sara] = await callers(context, 'omid', 'sara')
  await Promise.all([omid, sara].map(slowDown))
  // LiveKit's client waits 15 s for a line to open, but only 5 s for the first word on an open one.
  await sara.page.routeWebSocket(/livekit/, () => new Promise(() => {}))
  await ring(omid, 'سارا محمدی', [sara])
  const id = await sara.userId()
  const isShown = (state: string) =>
    Promise.all(
      [omid, sara].map(({ page }) =>
        page.waitForFunction(
          ({ id, state }) =>
            desk.calls().participants.some((one) => one.userId === id && one.state === state),
          { id, state },
        ),
      ),
    )
  // The state passes, so the wait for it starts together with the answer; after the answer it
  // could come too late.
  await Promise.all([isShown('connecting'), answer(sara)])
  await isOn('relay', [omid, sara])
  await allHearEachOther(omid, sara)
  await isShown('connected')
}

async function takeCamerasAway(context: TestContext): Promise<void> {
  const { control } = context.service
  await control.loadLiveKit()
  const [omid, sara] = await callers(context, 'omid', 'sara')
  await ring(omid, 'سارا محمدی', [sara])
  await answer(sara)
  await omid.hears(sara)
  // LiveKit must come last: the refusal put into the page below stays there, and no camera could
  // be opened in a later round.
  for (const on of ['relay', 'lk'] as const) {
    await moveTo(on, context, omid, sara)
    // Needed in each round, since the one before ends by clearing the permissions.
    await omid.page.context().grantPermissions(['camera'])
    await omid.page.evaluate(() => desk.calls().toggleCamera())
    await sara.sees(omid)
    // LiveKit's client would take another one.
    if (on === 'lk')
      await omid.page.evaluate(() => {
        navigator.mediaDevices.getUserMedia = () => Promise.reject(new Error('no camera'))
      })
    await omid.page.context().clearPermissions()
    await omid.page.waitForFunction(() => !desk.calls().camOn)
    await sara.seesNothingOf(omid)
  }
}

/** How long one of the two hears nothing of the other at most, from before `happen` until 2 s after it. */
async function silenceWhile(omid: Caller, sara: Caller, happen?: () => Promise<unknown>): Promise<number> {
  // Returns once both have heard a first tone, so the time before the voices arrive doesn't count
  // as silence.
  await Promise.all([omid.listenFor(sara), sara.listenFor(omid)])
  await happen?.()
  await sara.page.waitForTimeout(2000)
  // The worse of the two counts: 140 ms and 380 ms give 380. A voice that never comes back counts
  // too, as the measurement runs up to the present moment.
  return Math.max(...(await Promise.all([omid.longestSilence(), sara.longestSilence()])))
}

async function moveCalls(context: TestContext): Promise<void> {
  const { control } = context.service
  await control.loadLiveKit()
  const [omid, sara] = await callers(context, 'omid', 'sara')
  await ring(omid, 'سارا محمدی', [sara])
  await answer(sara)
  await allHearEachOther(omid, sara)
  await omid.page.evaluate(() => desk.calls().toggleCamera())
  await sara.sees(omid)

  const usual = await silenceWhile(omid, sara)
  // Infinity keeps the loop going until both directions have been measured.
  const silences = { lk: Infinity, relay: Infinity }
  const isHeard = () => Math.max(silences.lk, silences.relay) < MOST_SILENT_MS + usual
  for (let move = 0; move < MOVES && !isHeard(); move += 1) {
    for (const on of ['lk', 'relay'] as const) {
      const silence = await silenceWhile(omid, sara, () => moveTo(on, context, omid, sara))
      console.log(`        silent on the way to ${on}: ${silence} ms, and ${usual} ms on no way`)
      // Each direction keeps its best round. With 100 ms as usual the limit is 600: 900 to LiveKit
      // and 400 back fail at first, but 300 to LiveKit in the next round is enough, even if the
      // way back then takes 800.
      silences[on] = Math.min(silences[on], silence)
      await sara.sees(omid)
    }
  }
  assert.ok(isHeard())

  // The rounds end on the relay, so the call has to return to LiveKit before that can be ended.
  await moveTo('lk', context, omid, sara)
  await allHearEachOther(omid, sara)
  control.endLiveKit()
  // Nobody asks for the relay this time: the pages must fall back to it on their own.
  await isOn('relay', [omid, sara])
  await allHearEachOther(omid, sara)
}

export const tests: BrowserTest[] = [
  { name: 'cameras are seen by the other, also after a lost line, until they are off', run: showCameras },
  { name: 'a call on LiveKit carries voices, a camera and a shared screen', run: callOnLiveKit },
  { name: 'everybody is told who has no way to a call on LiveKit', run: loseTheWay },
  { name: 'a camera that is taken away is off for everybody', run: takeCamerasAway },
  { name: 'a call moves between relay and LiveKit while people speak', run: moveCalls },
]
