/*
 * Checks that people lacking a right are refused over REST and over the socket, and that a refusal
 * neither changes anything nor tells them anything. Four devices connect once in beforeAll, and
 * the chats and the server found there are shared by the tests. Tests about silence take a
 * snapshot of the history and of what sara has heard, let the outsider try, settle, then compare.
 * All of them act on one service, so messages sent and time moved in one test are still there in
 * the next.
 */
import { beforeAll, describe, expect, it } from 'vitest'
import type { Conversation, Message, Server, ServerDetail } from '@/core/protocol'
import { TestDevice } from './testDevice'
import { service } from './testLive'

let sara: TestDevice
let omid: TestDevice
let reza: TestDevice
let stranger: TestDevice
/**
 * Keyed by the names in sara's own chat list, so lookups find chats as she sees them.
 */
const chats = new Map<string, Conversation>()
let studio: ServerDetail

beforeAll(async () => {
  sara = new TestDevice(service, 'sara')
  omid = new TestDevice(service, 'omid')
  reza = new TestDevice(service, 'reza')
  stranger = new TestDevice(service, 'parisa')
  await Promise.all([sara, omid, reza, stranger].map((device) => device.connect()))
  for (const chat of (await sara.rest<Conversation[]>('GET /chats')).body) chats.set(chat.name, chat)
  const servers = (await omid.rest<Server[]>('GET /servers/mine')).body
  // The tests need the server omid owns, because he stands for the owner in the rank and posting
  // checks.
  const id = servers.find((server) => server.ownerId === omid.id)?.id
  studio = (await omid.rest<ServerDetail>(`GET /servers/${id}`)).body
})

/**
 * Matches by prefix, so a test can give the first word of a longer group name. Throwing on a miss
 * stops a test from running against nothing.
 */
const chatNamed = (start: string) => {
  const found = [...chats].find(([name]) => name.startsWith(start))
  if (!found) throw new Error(`No chat "${start}"`)
  return found[1]
}
const channelOfType = (type: string) => {
  const found = studio.channels.find((channel) => channel.type === type)
  if (!found) throw new Error(`No channel of type ${type}`)
  return found
}
const historyOf = async (device: TestDevice, place: string) =>
  (await device.rest<Message[]>(`GET ${place}/messages?limit=50&peek=1`)).body
/**
 * Looks from the end of the fetched page for something this device itself sent. A message further
 * back than the 50 requested isn't found, and the helper throws.
 */
const lastOf = async (device: TestDevice, place: string): Promise<Message> => {
  const last = (await historyOf(device, place)).findLast((message) => message.senderId === device.id)
  if (!last) throw new Error(`${device.name} has said nothing in ${place}`)
  return last
}

describe('a stranger to a chat', () => {
  it.each([
    ['GET', '/messages'],
    ['GET', '/messages/search?q=سلام'],
    ['GET', '/info'],
    ['GET', '/invite'],
    ['PATCH', '', { name: 'Mine' }],
    ['PUT', '/mute', {}],
    ['POST', '/clear', { forEveryone: true }],
    ['POST', '/members', { userId: 2 }],
    ['POST', '/leave'],
    ['DELETE', ''],
  ])('is refused %s %s and learns nothing', async (method, path, body?: object) => {
    // Runs each of the ten rows against a private chat and a group, twenty requests in all. The
    // expected status is 404 rather than 403, since 403 would confirm that the chat exists.
    for (const chat of [chatNamed('امید'), chatNamed('کوه')]) {
      const answer = await stranger.rest(`${method} /chats/${chat.id}${path}`, body)
      expect(answer.status).toBe(404)
      expect(Object.keys(answer.body)).not.toContain('name')
    }
  })

  it('changes nothing and reaches nobody by socket', async () => {
    const { id: conversationId } = chatNamed('امید')
    const place = `/chats/${conversationId}`
    const before = await historyOf(sara, place)
    // A real message id, so the refusals below can't be explained by a message that doesn't exist.
    const { id: messageId } = await lastOf(sara, place)
    const heardBefore = sara.heard.length

    for (const event of ['conversation:join', 'typing:start', 'typing:stop', 'call:queryParticipants']) {
      stranger.emit(event, { conversationId })
    }
    for (const event of ['message:delete', 'message:seen', 'message:played']) {
      stranger.emit(event, { conversationId, messageId })
    }
    stranger.emit('message:edit', { conversationId, messageId, content: 'Changed' })
    stranger.emit('message:react', { conversationId, messageId, emoji: '👎' })
    const draft = { conversationId, type: 'text', content: 'Let me in', clientId: 'stranger-1', tempId: 't' }
    expect(await stranger.ask('message:send', draft)).toMatchObject({ ok: false, error: 'not_member' })

    // Anything wrongly sent to sara needs time to arrive; without settling first, the check that
    // she heard nothing could pass too early.
    await sara.settle()
    expect(await historyOf(sara, place)).toEqual(before)
    // Compares event names alone, so a failure shows at once which event leaked.
    expect(sara.heard.slice(heardBefore).map(({ event }) => event)).toEqual([])
    expect(stranger.payloads('call:state')).toEqual([])
  })
})

describe('a channel', () => {
  it('does not exist for strangers, nor a hidden one for members', async () => {
    const hidden = studio.channels.find((channel) => channel.name === 'اتاق مدیرها')
    const open = channelOfType('text')
    for (const [device, channel] of [
      [stranger, open],
      [reza, hidden],
    ] as const) {
      // If the hidden channel weren't found, the id would fall back to 0. The owner's post further
      // down must succeed, which keeps the test from passing on a channel that isn't there.
      const id = channel?.id ?? 0
      device.emit('channel:join', id)
      const draft = { channelId: id, type: 'text', content: 'Hello', clientId: `in-${id}`, tempId: 't' }
      expect(await device.ask('channel:message', draft)).toMatchObject({ ok: false, error: 'not_member' })
      expect((await device.rest(`GET /channels/${id}/messages`)).status).toBe(404)
      expect((await device.rest(`GET /channels/${id}/pins`)).status).toBe(404)

      // The owner's message creates real traffic. Without it, finding no payloads on the device
      // would prove nothing about who is kept out.
      const said = { channelId: id, type: 'text', content: 'Among us', clientId: `owner-${id}`, tempId: 't' }
      expect(await omid.ask('channel:message', said)).toMatchObject({ ok: true })
      await device.settle()
      expect(device.payloads('channel:message:new')).toEqual([])
      // Checked by channel id rather than as an empty list, because reza is a member and may
      // rightly hear of activity in other channels.
      expect(device.payloads('channel:activity')).not.toContainEqual(
        expect.objectContaining({ channelId: id }),
      )
    }
  })

  it('takes nothing from strangers and tells them nothing', async () => {
    const { id: channelId } = channelOfType('text')
    const place = `/channels/${channelId}`
    // Sara has to be in the channel to hear its events; only then does her silence at the end mean
    // something. Her own join is settled before the count is taken.
    sara.emit('channel:join', channelId)
    await sara.settle()
    const before = await historyOf(sara, place)
    const { id: messageId } = await lastOf(sara, place)
    const heardBefore = sara.heard.length

    for (const event of ['channel:join', 'channel:typing:start', 'channel:typing:stop']) {
      stranger.emit(event, channelId)
    }
    stranger.emit('channel:read', { channelId, messageId })
    stranger.emit('channel:voice:queryServer', { serverId: studio.id })
    const tries: [string, object?][] = [
      [`POST ${place}/messages`, { type: 'text', content: 'Let me in', clientId: 'stranger-2', tempId: 't' }],
      [`GET ${place}/messages/search?q=a`],
      [`PUT ${place}/messages/${messageId}/reactions/${encodeURIComponent('👎')}`],
      [`DELETE ${place}/messages/${messageId}/reactions/${encodeURIComponent('👍')}`],
      [`PUT ${place}/pins/${messageId}`],
      [`POST /servers/${studio.id}/read`],
      [`PUT /servers/${studio.id}/channels/${channelId}/mute`, {}],
      [`PATCH /servers/${studio.id}/channels/${channelId}`, { name: 'mine' }],
      [`DELETE /servers/${studio.id}/channels/${channelId}`],
      [`GET /servers/${studio.id}/members`],
    ]
    for (const [route, body] of tries) {
      const answer = await stranger.rest(route, body)
      // The route is part of the compared value, so a failing row names itself. Either 403 or 404
      // will do here, unlike in the chat tests, which insist on 404.
      expect([route, answer.status, Object.keys(answer.body)]).toEqual([
        route,
        expect.toSatisfy((status: number) => status === 403 || status === 404),
        expect.not.arrayContaining(['id', 'name']),
      ])
    }

    await sara.settle()
    expect(await historyOf(sara, place)).toEqual(before)
    expect(sara.heard.slice(heardBefore)).toEqual([])
    expect(stranger.payloads('channel:voice:serverState')).toEqual([])
  })

  it('of announcements is written by those who manage messages', async () => {
    const draft = { type: 'text', content: 'News', clientId: 'news', tempId: 't' }
    const { id } = channelOfType('announce')
    const answer = await reza.ask('channel:message', { ...draft, channelId: id })
    // The same refusal has two shapes: the socket answers forbidden, while REST gives status 403
    // with the code missing_permission.
    expect(answer).toMatchObject({ ok: false, error: 'forbidden' })
    const byRest = await reza.rest(`POST /channels/${id}/messages`, draft)
    expect(byRest).toMatchObject({ status: 403, body: { code: 'missing_permission' } })
  })
})

describe('a member', () => {
  it('cannot touch the messages of others; the app gets the standing text back', async () => {
    const { id: conversationId } = chatNamed('امید')
    const target = await lastOf(omid, `/chats/${conversationId}`)
    const ids = { conversationId, messageId: target.id }
    sara.emit('message:edit', { ...ids, content: 'Never said' })
    sara.emit('message:delete', ids)
    await sara.settle()
    // The refused edit is answered with the old text, which lets an app that already showed the
    // new one put it back. Exactly one such event is expected, so the refused delete must not add
    // another.
    expect(sara.payloads('message:edited')).toEqual([{ ...ids, content: target.content }])
    expect((await lastOf(omid, `/chats/${conversationId}`)).content).toBe(target.content)
  })

  it.each([
    ['DELETE', '/members/{other}'],
    ['DELETE', '/members/{other}?ban=1'],
    ['GET', '/bans'],
    ['POST', '/invite/reset'],
    ['DELETE', ''],
  ])('who does not own the group is refused %s %s', async (method, path) => {
    // Sara belongs to this group without owning it, so she gets 403 where a stranger gets 404. The
    // placeholder becomes reza's id, another member.
    const group = chatNamed('کوه')
    const route = `${method} /chats/${group.id}${path.replace('{other}', String(reza.id))}`
    expect((await sara.rest(route)).status).toBe(403)
  })

  it('never rises above their own rank in a server', async () => {
    const base = `/servers/${studio.id}`
    const manager = studio.roles.find((role) => role.name === 'مدیر')?.id
    const helper = studio.roles.find((role) => role.name === 'Helpers')?.id
    // Each row holds who tries, the route, the body and the expected code. Reza fails for want of
    // a permission, while sara gets past that check and is stopped by rank, even when the role
    // would go to herself. Removing the owner is expected to give 403 with no code.
    const refusals: [TestDevice, string, object | undefined, string | undefined][] = [
      [reza, `DELETE ${base}/members/${sara.id}`, undefined, 'missing_permission'],
      [reza, `POST ${base}/channels`, { name: 'x', type: 'text', sectionId: null }, 'missing_permission'],
      [sara, `PUT ${base}/members/${sara.id}/roles/${manager}`, undefined, 'hierarchy'],
      [sara, `PUT ${base}/members/${reza.id}/roles/${helper}`, undefined, 'hierarchy'],
      [sara, `PUT ${base}/members/${omid.id}/timeout`, { seconds: 60 }, 'admin'],
      [sara, `DELETE ${base}/members/${omid.id}`, undefined, undefined],
      [sara, `DELETE ${base}`, undefined, 'owner_only'],
    ]
    for (const [device, route, body, code] of refusals) {
      const answer = await device.rest(route, body)
      expect([route, answer.status, answer.body.code]).toEqual([route, 403, code])
    }
  })

  it('presses only what a message has to press', async () => {
    const place = `/channels/${channelOfType('text').id}`
    const { id: messageId, channelId, content } = await lastOf(omid, place)
    const press = { channelId, messageId, customId: 'book:confirm', lang: 'en' }
    // An ordinary text message has no button, so a made-up customId gets expired, and the message
    // must stay as it was, with meta still null.
    expect(await reza.ask('bot:component', press)).toEqual({ error: 'expired' })
    expect(await lastOf(omid, place)).toMatchObject({ id: messageId, content, meta: null })
  })

  it('under a time-out only reads, until it ends', async () => {
    const { id } = channelOfType('text')
    const say = (clientId: string) =>
      reza.ask('channel:message', { channelId: id, type: 'text', content: 'Hi', clientId, tempId: 't' })
    await sara.rest(`PUT /servers/${studio.id}/members/${reza.id}/timeout`, { seconds: 60 })
    expect(await say('held')).toMatchObject({ ok: false, error: 'forbidden' })
    expect((await reza.rest(`GET /channels/${id}/messages`)).status).toBe(200)
    // The time-out lasts 60 seconds and the clock jumps 61, just past its end, without any real
    // waiting. The jump stays in force for whatever runs afterwards on this service.
    service.control.moveClock({ ms: 61_000 })
    expect(await say('free')).toMatchObject({ ok: true })
  })
})

it('survives payloads that make no sense', async () => {
  const nonsense = [
    undefined,
    null,
    7,
    'text',
    [],
    { conversationId: -1 },
    { conversationId: { a: 1 } },
    { messageId: 'x' },
  ]
  // Seven events times eight payloads make 56 emits. The name toString is inherited by every plain
  // object, so a careless lookup of handlers by name would find a function for it.
  const events = [
    'message:send',
    'message:edit',
    'message:react',
    'channel:join',
    'channel:message',
    'channel:read',
    'toString',
  ]
  for (const event of events) for (const payload of nonsense) sara.emit(event, payload)
  await sara.settle()
  // An ordinary answer here shows that the service still runs after the flood, and that bad types
  // over REST end in a plain 400.
  const { status } = await sara.rest('POST /chats/group', { name: ['x'], memberIds: 'everybody' })
  expect(status).toBe(400)
})
