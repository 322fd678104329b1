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

export const tests: BrowserTest[] = [
  { name: 'only who begins or ends to speak is drawn again', run: speakInTurn },
]
