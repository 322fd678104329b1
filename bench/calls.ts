import type { Caller } from '../e2e/caller'
import { answer, callers, ring } from '../e2e/callSteps'
import type { TestContext } from '../e2e/harness'
import { TestDevice } from '../service/testDevice'
import type { Server, ServerDetail } from '../src/core/protocol'
import { middle, print, workClock } from './measures'

const LISTEN_MS = 8000
const PACKET_MS = 20
const ROUNDS = 7

const stats = ({ page }: Caller) => page.evaluate(() => desk.calls().engineStats())
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

/** From the touch that opens the microphone to the first sound at the other's ear. */
async function delay(speaker: Caller, listener: Caller): Promise<number> {
  await speaker.page.evaluate(() => desk.calls().toggleMute())
  await listener.hearsNothingOf(speaker, 500)
  const heard = listener.page.evaluate(async (hz) => {
    while (loudness(hz) < 0.002) await new Promise((resolve) => setTimeout(resolve, 2))
    return Date.now()
  }, speaker.hz)
  const opened = await speaker.page.evaluate(() => {
    desk.calls().toggleMute()
    return Date.now()
  })
  return (await heard) - opened
}

/** The share of frames that never came, once what came twice has filled the gaps. */
async function missing(speaker: Caller, listener: Caller): Promise<string> {
  const counts = async () => {
    const [out, back] = [await stats(speaker), await stats(listener)]
    return { sent: out?.sent ?? 0, came: (back?.received ?? 0) + (back?.recovered ?? 0) }
  }
  const before = await counts()
  await pause(LISTEN_MS)
  const after = await counts()
  const share = 1 - (after.came - before.came) / (after.sent - before.sent)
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

/** How long the page works in a second while so many others talk all at once. */
async function workWith(others: number, context: TestContext, listener: Caller): Promise<string> {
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
  const packets = (await listener.page.evaluate(hum)).map((packet) => Buffer.from(packet))
  let seq = 0
  const talk = setInterval(() => {
    for (const device of devices)
      device.emit('channel:call:audio', { channelId, codec: 'opus', seq }, packets[seq % packets.length])
    seq += 1
  }, PACKET_MS)

  await pause(1000)
  const worked = await workClock(listener.page)
  const before = await worked()
  await pause(LISTEN_MS)
  const share = ((await worked()) - before) / LISTEN_MS
  clearInterval(talk)
  for (const device of devices) device.close()
  await listener.page.evaluate(() => desk.calls().hangUp())
  return `${(share * 1000).toFixed(0)} ms a second, ${devices.length} others`
}

export async function measureCalls(context: TestContext): Promise<void> {
  const [omid, sara] = await callers(context, 'omid', 'sara')
  await ring(omid, 'سارا محمدی', [sara])
  await answer(sara)
  await sara.hears(omid)

  const delays: number[] = []
  for (let round = 0; round < ROUNDS; round += 1) delays.push(await delay(omid, sara))
  print('a call: from microphone to ear', `${middle(delays)} ms`)
  for (const share of [0, 0.05, 0.2]) {
    if (share) context.service.control.addFault({ on: 'call:audio', what: 'drop', share })
    print(`a call: sound missing with ${100 * share} % lost on the way`, await missing(omid, sara))
    context.service.control.liftFaults({})
  }
  await sara.page.evaluate(() => desk.calls().hangUp())
  for (const others of [1, 7, 24])
    print(`a call of ${others + 1}: work of the main thread`, await workWith(others, context, sara))
}
