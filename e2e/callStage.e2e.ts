import assert from 'node:assert/strict'
import { Caller } from './caller'
import { countDraws, drawnWith, listenToDraws } from './drawCounter'
import type { BrowserTest, TestContext } from './harness'

/** The call screen with people who are only said to be there, who speak and show themselves as told. */
async function callOf(context: TestContext, others: number): Promise<Caller> {
  const omid = await Caller.signIn(context, 'omid', 2000)
  await listenToDraws(omid.page)
  await omid.page.reload()
  await omid.page.waitForFunction(() => globalThis.desk?.chats().user)
  await omid.page.evaluate((others) => {
    const person = (userId: number) => ({
      userId,
      name: `Guest ${userId}`,
      username: `guest${userId}`,
      avatar: null,
      state: 'connected' as const,
      ping: null,
      muted: false,
      deafened: false,
      sh: false,
    })
    const ids = [desk.chats().user?.id ?? 0, ...Array.from({ length: others }, (_, place) => 9001 + place)]
    desk.setCalls({
      phase: 'active',
      participants: ids.map(person),
      call: {
        scope: 'conv',
        id: 1,
        isGroup: true,
        title: 'Guests',
        callType: 'audio',
        startedAt: Date.now(),
      },
    })
    desk.open('/call')
  }, others)
  await omid.talker.button('call.hangup').waitFor()
  await omid.page.getByTestId('boot-splash').waitFor({ state: 'detached' })
  return omid
}

async function speakInTurn(context: TestContext): Promise<void> {
  const { page } = await callOf(context, 8)
  await page.getByText('Guest 9008', { exact: true }).waitFor()
  await page.waitForTimeout(500)
  await countDraws(page, 'slot', 'chromeShown')
  await page.evaluate(async () => {
    for (let step = 0; step < 40; step += 1) {
      desk.setCalls({ levels: { 9003: step < 20 ? 0.1 + step / 100 : 0, 9004: 0.01 } })
      await new Promise((resolve) => setTimeout(resolve, 25))
    }
  })
  const drawn = (await drawnWith(page, 'person')).map((person) => Number(JSON.parse(person).userId))
  assert.deepEqual(drawn, [9003, 9003])
}

async function changeStates(context: TestContext): Promise<void> {
  const { page } = await callOf(context, 8)
  await page.waitForTimeout(500)
  const people = await page.evaluate(() => desk.calls().participants)
  await countDraws(page, 'slot', 'chromeShown')
  for (const change of [{}, { ping: 90 }, { muted: true }]) {
    const participants = people.map((person) => (person.userId === 9003 ? { ...person, ...change } : person))
    const state = { scope: 'conv', conversationId: 1, active: true, participants, invites: [] }
    context.service.control.send({ user: 'omid', event: 'call:state', payload: state })
    await page.waitForTimeout(500)
  }
  const drawn = (await drawnWith(page, 'person')).map((person) => JSON.parse(person))
  assert.deepEqual(
    drawn.map(({ userId, muted }) => [userId, muted]),
    [[9003, true]],
  )
}

async function nameNarrowTiles(context: TestContext): Promise<void> {
  const { page } = await callOf(context, 3)
  await page.evaluate(() => {
    const names = ['Me', 'Ann', 'Christina Jones', 'Guest']
    const told = (name: string | undefined) => ({ name: name ?? '', ping: 42, muted: true })
    const people = desk.calls().participants
    desk.setCalls({ participants: people.map((person, place) => ({ ...person, ...told(names[place]) })) })
  })
  const name = page.getByText('Christina Jones', { exact: true })
  await name.waitFor()
  await page.waitForTimeout(500)
  assert.ok(await name.evaluate(({ scrollWidth, clientWidth }) => scrollWidth <= clientWidth))
  // Where there is room, the ping stands beside the name.
  const seen = await page.getByText('42 ms').evaluateAll((pings) =>
    pings.map((ping) => {
      const chip = ping.parentElement?.getBoundingClientRect()
      return chip && ping.getBoundingClientRect().top < chip.bottom
    }),
  )
  assert.deepEqual(seen, [true, true, false, true])
}

async function pokeBelowRing(context: TestContext): Promise<void> {
  const { page } = await callOf(context, 1)
  // As with large text.
  await page.addStyleTag({ content: '* { line-height: 40px !important }' })
  await page.evaluate(() => {
    const caller = { callerId: 9002, callerName: 'Guest', callerAvatar: null }
    desk.setCalls({
      incoming: { conversationId: 2, ...caller, isGroup: false, groupName: null, callType: 'audio' },
    })
  })
  const from = { id: 9001, name: 'Guest 9001', avatar: null }
  const payload = { from, at: Date.now(), text: 'Look up' }
  context.service.control.send({ user: 'omid', event: 'call:poked', payload })
  await page.getByText('Look up').waitFor()
  await page.waitForTimeout(900)
  const [ring, poke] = await Promise.all(
    [page.getByRole('alert', { name: /./ }), page.getByRole('alert').filter({ hasText: 'Look up' })].map(
      (card) => card.boundingBox(),
    ),
  )
  assert.ok(ring && poke && ring.y + ring.height <= poke.y)
}

async function showFaces(context: TestContext): Promise<void> {
  const { page, talker } = await callOf(context, 1)
  await page.evaluate(() => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 480, height: 640 })
    canvas.getContext('2d')?.fillRect(0, 0, 480, 640)
    desk.setVideo({
      frames: { 9001: canvas.toDataURL('image/jpeg') },
      sizes: { 9001: { w: 480, h: 640, screen: false } },
      selfStream: { url: desk.streamUrl(canvas.captureStream()), mirror: true },
    })
    desk.setCalls({ camOn: true })
  })
  const become = (state: 'connected' | 'reconnecting') =>
    page.evaluate((state) => {
      const [me, ...others] = desk.calls().participants
      if (me) desk.setCalls({ participants: [{ ...me, state }, ...others] })
    }, state)
  // The header stays, and with it the corners below it.
  await become('reconnecting')
  const small = page.getByLabel(talker.text('call.swapVideo'))
  /** Once it stands still, which takes a busy machine longer. */
  const place = async () => {
    await page.waitForTimeout(450)
    let box = await small.boundingBox()
    for (let last = null; !box || box.x !== last?.x || box.y !== last.y; box = await small.boundingBox()) {
      last = box
      await page.waitForTimeout(450)
    }
    return { ...box, midX: box.x + box.width / 2, midY: box.y + box.height / 2 }
  }
  const before = await place()
  assert.ok(before.x > 195 && before.y < 200)

  await page.mouse.move(before.midX, before.midY)
  await page.mouse.down()
  await page.mouse.move(before.midX - 60, before.midY + 30, { steps: 4 })
  const held = await place()
  assert.deepEqual([held.midX - before.midX, held.midY - before.midY].map(Math.round), [-60, 30])
  // As fast as a hand: of moves within one moment no speed can be told.
  for (const way of [80, 105, 130, 160]) {
    await page.mouse.move(before.midX - way, before.midY + 30 + way / 8)
    await page.waitForTimeout(16)
  }
  await page.mouse.up()
  const thrown = await place()
  assert.deepEqual([thrown.x, thrown.y], [390 - before.x - before.width, before.y])

  const isWide = () => [...document.querySelectorAll('video')].some(({ clientWidth }) => clientWidth > 300)
  assert.equal(await page.evaluate(isWide), false)
  await page.mouse.click(thrown.midX, thrown.midY)
  await page.waitForFunction(isWide)

  await become('connected')
  const hangUp = talker.button('call.hangup')
  await hangUp.waitFor({ state: 'hidden' })
  await page.mouse.click(195, 600)
  await hangUp.waitFor()
  await page.mouse.click(195, 600)
  await hangUp.waitFor({ state: 'hidden' })

  await page.mouse.move(195, 500)
  await hangUp.waitFor()
  await hangUp.waitFor({ state: 'hidden' })

  await become('reconnecting')
  await hangUp.waitFor()
  await talker.says('call.reconnecting').last().waitFor()
}

async function goBackASlide(context: TestContext): Promise<void> {
  const { page } = await callOf(context, 1)
  for (const colour of ['red', 'blue', 'red']) {
    const slide = await page.evaluate((colour) => {
      const canvas = Object.assign(document.createElement('canvas'), { width: 640, height: 360 })
      const paper = canvas.getContext('2d')
      if (paper) paper.fillStyle = colour
      paper?.fillRect(0, 0, 640, 360)
      const slide = canvas.toDataURL('image/jpeg')
      desk.setVideo({ frames: { 9001: slide }, sizes: { 9001: { w: 640, h: 360, screen: true } } })
      return slide
    }, colour)
    await page.waitForFunction(
      (slide) =>
        [...document.images].some(
          (image) =>
            image.src === slide &&
            image.parentElement &&
            getComputedStyle(image.parentElement).opacity === '1',
        ),
      slide,
    )
  }
}

async function goByKeys(context: TestContext): Promise<void> {
  const { page, talker } = await callOf(context, 8)
  await page.setViewportSize({ width: 844, height: 390 })
  await page.waitForTimeout(500)
  const buttons = await talker.button('call.hangup').boundingBox()
  for (let others = 8; others; others -= 1) {
    await page.keyboard.press('Tab')
    const tile = await page.locator(':focus').boundingBox()
    assert.ok(tile && buttons && tile.y + tile.height <= buttons.y)
  }
}

async function ringAbove(context: TestContext): Promise<void> {
  const { page, talker } = await Caller.signIn(context, 'omid', 2000)
  await page.evaluate(() => desk.open('/dev/ui-kit'))
  await page.getByTestId('form-open').waitFor()
  await page.evaluate(() => {
    const caller = { callerId: 9001, callerName: 'Guest', callerAvatar: null }
    desk.setCalls({
      incoming: { conversationId: 1, ...caller, isGroup: false, groupName: null, callType: 'audio' },
    })
  })
  await page.getByTestId('ring-screen').waitFor()
  await page.getByTestId('form-open').dispatchEvent('click')
  await page.getByRole('dialog').nth(1).waitFor()
  await talker.button('call.decline').click()
  await page.getByTestId('ring-screen').waitFor({ state: 'detached' })
}

async function ringInLowWindows(context: TestContext): Promise<void> {
  const { page, talker } = await Caller.signIn(context, 'omid', 2000)
  // Else the buttons rise from below the window.
  await page.emulateMedia({ reducedMotion: 'reduce' })
  await page.evaluate(() => {
    const caller = { callerId: 9001, callerName: 'Guest of a very long name '.repeat(5), callerAvatar: null }
    desk.setCalls({
      incoming: { conversationId: 1, ...caller, isGroup: false, groupName: null, callType: 'audio' },
    })
  })
  for (const [width, height] of [
    [844, 390],
    [640, 360],
    [320, 480],
  ] as const) {
    await page.setViewportSize({ width, height })
    for (const answer of ['call.decline', 'call.accept'] as const) {
      const label = await talker.says(answer).elementHandle()
      // The ring measures itself anew in each window.
      await page.waitForFunction(
        (label) => label && label.getBoundingClientRect().bottom <= innerHeight,
        label,
      )
      await talker.button(answer).click({ trial: true })
    }
  }
}

export const tests: BrowserTest[] = [
  { name: 'only who begins or ends to speak is drawn again', run: speakInTurn },
  { name: 'only whose state has changed is drawn again', run: changeStates },
  { name: 'a shared screen that goes back a slide is seen to', run: goBackASlide },
  { name: 'who goes through a large call by keys sees everybody whole', run: goByKeys },
  { name: 'a call rings above a dialog that opens meanwhile', run: ringAbove },
  { name: 'a ping gives way to the name in a narrow tile', run: nameNarrowTiles },
  { name: 'a poke stands below the card of a second call', run: pokeBelowRing },
  { name: 'a long name leaves both answers within low windows', run: ringInLowWindows },
  { name: 'the small picture is thrown, swapped, and left alone with the large one', run: showFaces },
]
