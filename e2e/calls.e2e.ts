import assert from 'node:assert/strict'
import { TestDevice } from '../service/testDevice'
import type { Server, ServerDetail } from '../src/core/protocol'
import { allHearEachOther, answer, callers, isOver, ring } from './callSteps'
import type { BrowserTest, TestContext } from './harness'

async function talk(context: TestContext): Promise<void> {
  const [omid, sara] = await callers(context, 'omid', 'sara')
  await ring(omid, 'سارا محمدی', [sara])
  await answer(sara)
  await allHearEachOther(omid, sara)

  assert.equal(await omid.sentAfter('toggleMute'), 0)
  await sara.hearsNothingOf(omid)
  await sara.page.waitForFunction(() => desk.calls().participants.some(({ muted }) => muted))
  await omid.page.evaluate(() => desk.calls().toggleMute())
  await sara.hears(omid)

  assert.equal(await sara.sentAfter('toggleDeafen'), 0)
  await Promise.all([sara.hearsNothingOf(omid), omid.hearsNothingOf(sara)])
  await sara.page.evaluate(() => desk.calls().toggleDeafen())
  await allHearEachOther(omid, sara)

  context.service.control.cutSockets({ user: 'sara' })
  await omid.hearsNothingOf(sara, 100)
  await allHearEachOther(omid, sara)

  await sara.page.evaluate(() => desk.calls().hangUp())
  await isOver(omid)
}

async function beginMuted(context: TestContext): Promise<void> {
  const [omid, sara] = await callers(context, 'omid', 'sara')
  await omid.page.evaluate(() => desk.calls().toggleMute())
  await ring(omid, 'سارا محمدی', [sara])
  await answer(sara)
  await omid.hears(sara)
  await sara.hearsNothingOf(omid)
  assert.equal(await omid.page.evaluate(() => desk.calls().engineStats()?.sent), 0)
}

async function refuse(context: TestContext): Promise<void> {
  const [omid, sara, emma] = await callers(context, 'omid', 'sara', 'emma')
  await ring(omid, 'سارا محمدی', [sara])
  await ring(emma, 'سارا محمدی', [])
  await isOver(emma)
  await sara.page.evaluate(() => desk.calls().declineIncoming())
  await isOver(omid)
  assert.equal(await sara.page.evaluate(() => desk.calls().incoming), null)
}

async function meet(context: TestContext): Promise<void> {
  const [omid, sara, emma] = await callers(context, 'omid', 'sara', 'emma')
  await ring(omid, 'Game night', [sara, emma])
  await answer(sara)
  await allHearEachOther(omid, sara)
  await emma.page.evaluate(() => desk.calls().declineIncoming())
  const chat = await emma.chat('Game night')
  await emma.page.evaluate((chat) => void desk.calls().joinOngoing(chat), chat)
  await allHearEachOther(omid, sara, emma)

  const saraId = await sara.page.evaluate(() => desk.chats().user?.id ?? 0)
  await omid.page.evaluate((id) => desk.prefs().setVolume(id, 0), saraId)
  await omid.hearsNothingOf(sara)
  await omid.hears(emma)
  await emma.hears(sara)

  await omid.page.evaluate(() => desk.calls().hangUp())
  await omid.hearsNothingOf(emma)
  await allHearEachOther(sara, emma)
}

/** From now on each frame takes this page three times as long as it sounds, to pack and to unpack. */
function slowDown(): void {
  const slow = <Frame>(coder: object, work: string, size: string, keep: (frame: Frame) => Frame) => {
    const { value: run } = Object.getOwnPropertyDescriptor(coder, work) as { value: (frame: Frame) => void }
    const { get: sizeOf } = Object.getOwnPropertyDescriptor(coder, size) as { get: () => number }
    const waiting: (() => void)[] = []
    const wait = function (this: object, frame: Frame) {
      const kept = keep(frame)
      waiting.push(() => run.call(this, kept))
    }
    Object.defineProperty(coder, work, { value: wait })
    Object.defineProperty(coder, size, {
      get(this: object) {
        return waiting.length + sizeOf.call(this)
      },
    })
    setInterval(() => waiting.shift()?.(), 60)
  }
  slow<EncodedAudioChunk>(AudioDecoder.prototype, 'decode', 'decodeQueueSize', (packet) => packet)
  slow<AudioData>(AudioEncoder.prototype, 'encode', 'encodeQueueSize', (sound) => sound.clone())
}

async function keepUp(context: TestContext): Promise<void> {
  const [omid, sara] = await callers(context, 'omid', 'sara')
  await sara.page.evaluate(slowDown)
  await ring(omid, 'سارا محمدی', [sara])
  await answer(sara)
  await allHearEachOther(omid, sara)
  // Long enough to fall far behind.
  await sara.page.waitForTimeout(5000)
  for (const { page } of [omid, sara]) await page.evaluate(() => humAt(0))
  await Promise.all([sara.hearsNothingOf(omid), omid.hearsNothingOf(sara)])
}

async function sitInChannels(context: TestContext): Promise<void> {
  const [omid, sara] = await callers(context, 'omid', 'sara')
  const owner = new TestDevice(context.service, 'omid')
  const servers = (await owner.rest<Server[]>('GET /servers/mine')).body
  const serverId = servers.find((server) => server.ownerId === owner.id)?.id ?? 0
  const { channels } = (await owner.rest<ServerDetail>(`GET /servers/${serverId}`)).body
  const [cafe, focus] = channels
    .filter(({ type }) => type === 'voice')
    .map(({ id, name }) => ({ id, name, serverId }))
  assert.ok(cafe && focus)

  await Promise.all([omid.joinRoom(cafe), sara.joinRoom(cafe)])
  await allHearEachOther(omid, sara)
  await sara.joinRoom(focus)
  await Promise.all([omid.hearsNothingOf(sara), sara.hearsNothingOf(omid)])

  await owner.connect()
  const userId = await sara.page.evaluate(() => desk.chats().user?.id ?? 0)
  const move = { userId, fromChannelId: focus.id, toChannelId: cafe.id }
  assert.deepEqual(await owner.ask('channel:call:move', move), { ok: true })
  await allHearEachOther(omid, sara)
  await owner.ask('channel:call:disconnect', { userId, channelId: cafe.id })
  await isOver(sara)
  owner.close()
}

export const tests: BrowserTest[] = [
  { name: 'two people call, mute, deafen, lose the line and hang up', run: talk },
  { name: 'who calls with a muted microphone is never heard', run: beginMuted },
  { name: 'a second caller hears that one is busy, the first a refusal', run: refuse },
  { name: 'three meet in a group; one comes late, one is silenced, one leaves', run: meet },
  { name: 'a phone too slow for the sound of a call does not fall behind', run: keepUp },
  { name: 'people in voice channels hear those of their own, also when they are moved', run: sitInChannels },
]
