import { pause } from '@/core/pause'
import type { Caller } from '../e2e/caller'
import { answer, callers, ring } from '../e2e/callSteps'
import type { TestContext } from '../e2e/harness'
import { TestDevice } from '../service/testDevice'
import type { Server, ServerDetail } from '../src/core/protocol'
import { browserClock, lostWithin, middle, print, slowDown, workClock } from './measures'

const LISTEN_MS = 8000
const PACKET_MS = 20
const ROUNDS = 9
/** Each of 24 others pings every 5 s. */
const STATE_MS = 200
const HICCUP_MS = 600
const AFTER_HICCUP_MS = 10_000
/** How often an ear tells whether it hears a tone. */
const EAR_MS = 10
/** Two voices of one mouth. */
const TONES = [1500, 4000] as const

/** Listens for both voices at the loudspeaker; gives the way of a sound to there, from the moment it is made. */
async function openEar(speaker: Caller, listener: Caller) {
  const { page } = listener
  await page.evaluate((tones) => {
    Object.assign(globalThis, { heard: new Map(tones.map((hz) => [hz, timesOf(hz)])) })
  }, TONES)
  await pause(500)
  return async (hz: number): Promise<number> => {
    const begun = await speaker.page.evaluate((hz) => humAt(hz), hz)
    const heard = await page.waitForFunction(
      ([hz, begun]) => (globalThis as Hearing).heard.get(hz)?.find((time) => time >= begun),
      [hz, begun] as const,
    )
    return Number(await heard.jsonValue()) - begun
  }
}

type Hearing = typeof globalThis & { heard: Map<number, number[]> }

/** The share of the time in which a steady hum is not to be heard at the loudspeaker. */
async function missing({ page }: Caller, hz: number): Promise<string> {
  const heard = () => page.evaluate((hz) => (globalThis as Hearing).heard.get(hz)?.length ?? 0, hz)
  const before = await heard()
  await pause(LISTEN_MS)
  const share = 1 - ((await heard()) - before) / (LISTEN_MS / EAR_MS)
  return `${Math.max(0, 100 * share).toFixed(1)} %`
}

/** A second of a hum, as packets. */
function hum(): Promise<number[][]> {
  return new Promise((resolve) => {
    const packets: number[][] = []
    const encoder = new AudioEncoder({
      output: (chunk) => {
        const data = new Uint8Array(chunk.byteLength)
        chunk.copyTo(data)
        if (packets.push([...data]) === 50) resolve(packets)
      },
      error: () => resolve([]),
    })
    encoder.configure({ codec: 'opus', sampleRate: 48_000, numberOfChannels: 1, bitrate: 32_000 })
    for (let frame = 0; frame < 52; frame += 1) {
      const data = Float32Array.from({ length: 960 }, (_, at) => 0.2 * Math.sin((frame * 960 + at) / 20))
      const timestamp = frame * 20_000
      const form = {
        format: 'f32-planar',
        sampleRate: 48_000,
        numberOfFrames: 960,
        numberOfChannels: 1,
      } as const
      encoder.encode(new AudioData({ ...form, timestamp, data }))
    }
    void encoder.flush()
  })
}

/** Takes the listener into a voice channel with so many others. */
async function fillRoom(others: number, context: TestContext, listener: Caller) {
  const owner = new TestDevice(context.service, 'nilufar_s')
  const servers = (await owner.rest<Server[]>('GET /servers/mine')).body
  const detail = (await owner.rest<ServerDetail>(`GET /servers/${servers[0]?.id}`)).body
  const room = detail.channels.find(({ type, userLimit }) => type === 'voice' && !userLimit)
  const people = (await owner.rest<{ username: string }[]>(`GET /servers/${servers[0]?.id}/members`)).body
  const names = people.map(({ username }) => username).filter((name) => name !== listener.name)
  if (!room) throw new Error('no voice channel')
  await listener.joinRoom({ id: room.id, name: room.name, serverId: detail.id })

  const devices = names.slice(0, others).map((name) => new TestDevice(context.service, name))
  await Promise.all(devices.map((device) => device.connect()))
  const channelId = room.id
  for (const device of devices)
    device.emit('channel:call:join', { channelId, callType: 'audio', mv: 1, seat: device.name, lk: 0 })
  const leave = async () => {
    for (const device of devices) device.close()
    await listener.page.evaluate(() => desk.calls().hangUp())
  }
  return { channelId, devices, leave }
}

/** How long the page's main thread, and the whole browser, work in a second while so many others talk at once. */
async function workWith(others: number, context: TestContext, listener: Caller): Promise<void> {
  const { channelId, devices, leave } = await fillRoom(others, context, listener)
  const packets = (await listener.page.evaluate(hum)).map((packet) => Buffer.from(packet))
  let seq = 0
  const talk = setInterval(() => {
    for (const device of devices)
      device.emit('channel:call:audio', { channelId, codec: 'opus', seq }, packets[seq % packets.length])
    seq += 1
  }, PACKET_MS)

  await pause(1000)
  const clocks = [await workClock(listener.page), await browserClock(context.browser)]
  const read = () => Promise.all(clocks.map((clock) => clock()))
  const before = await read()
  await pause(LISTEN_MS)
  const [page, browser] = (await read()).map((worked, at) =>
    ((worked - (before[at] ?? NaN)) / (LISTEN_MS / 1000)).toFixed(0),
  )
  clearInterval(talk)
  await leave()
  const what = `a call of ${devices.length + 1}, all others talk: work in a second`
  print(what, `${page} ms of the main thread, ${browser} ms of the whole browser`)
}

/** Everybody's line gets better and worse, as the service tells all of them each time. */
async function watchStates(context: TestContext, listener: Caller): Promise<void> {
  const { page } = listener
  const { channelId, devices, leave } = await fillRoom(24, context, listener)
  await page.evaluate(() => desk.open('/call'))
  await pause(2000)
  let turn = 0
  const change = setInterval(() => {
    const rtt = 30 + 60 * (Math.floor(turn / devices.length) % 2)
    devices[turn % devices.length]?.emit('call:ping', { scope: 'channel', id: channelId, t: 0, rtt })
    turn += 1
  }, STATE_MS)
  for (const rate of [1, 4]) {
    await slowDown(page, rate)
    await pause(1000)
    print(
      `a call of ${devices.length + 1}${rate > 1 ? ', slow' : ''}: frames lost while states change`,
      await lostWithin(page, LISTEN_MS),
    )
  }
  clearInterval(change)
  await leave()
}

/** What a word and what steady sound take from the speaker's mouth to the listener's loudspeaker. */
async function measureSound(context: TestContext, speaker: Caller, listener: Caller): Promise<void> {
  const { control } = context.service
  const [first, second] = TONES
  const way = await openEar(speaker, listener)
  const repeat = async (ms: number, between?: () => Promise<unknown>) => {
    const ways: number[] = []
    for (let round = 0; round < ROUNDS; round += 1) {
      await between?.()
      await pause(ms)
      ways.push(await way(round % 2 ? first : second))
    }
    return `${middle(ways)} ms, at most ${Math.max(...ways)} ms`
  }
  const beQuiet = () => speaker.page.evaluate(() => humAt(0))
  print('a call: the first word, from mouth to loudspeaker', await repeat(1500, beQuiet))
  print('a call: steady sound, from mouth to loudspeaker', await repeat(500))

  control.addFault({ on: 'call:audio', what: 'hold' })
  await pause(HICCUP_MS)
  control.liftFaults({})
  await pause(AFTER_HICCUP_MS)
  print(`the same ${AFTER_HICCUP_MS / 1000} s after a line held up for ${HICCUP_MS} ms`, await repeat(500))

  await way(first)
  for (const share of [0, 0.05, 0.2]) {
    if (share) control.addFault({ on: 'call:audio', what: 'drop', share })
    print(`a call: silence in steady sound, ${100 * share} % lost on the way`, await missing(listener, first))
    control.liftFaults({})
  }
}

export async function measureCalls(context: TestContext): Promise<void> {
  const [omid, sara] = await callers(context, 'omid', 'sara')
  await ring(omid, 'سارا محمدی', [sara])
  await answer(sara)
  await sara.hears(omid)
  await measureSound(context, omid, sara)
  await sara.page.evaluate(() => desk.calls().hangUp())
  await omid.page.close()
  for (const others of [1, 7, 24]) await workWith(others, context, sara)
  await watchStates(context, sara)
}
