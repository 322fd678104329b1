import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { pause } from '@/core/pause'
import { api } from '@/core/service/api'
import { getSocket } from '@/core/service/socket'
import { chanceFrom } from '@/core/testChance'
import { useChannels } from '@/messaging/channels/channelsStore'
import { usePinRev } from '@/messaging/channels/pins'
import type { Message } from '@/messaging/messages/records'
import { blockUser, loadBlocked, useBlocked } from '@/messaging/people/blocked'
import { useContacts } from '@/messaging/people/contactsStore'
import { files } from '@/platform/storage/files'
import { PASSWORD } from '../../service/seed/people'
import { TestDevice } from '../../service/testDevice'
import { service } from '../../service/testLive'
import { chat, eventually, online, signInAnew } from './testSession'

// The stores beside the chats, against the real local service.

vi.mock('@/core/service/serviceAddress', async () => (await import('../../service/testLive')).serviceAddress)

let omid: TestDevice
let serverId: number
let channelId: number

const channels = () => useChannels.getState()
const list = (id = channelId): Message[] => channels().messages[id] ?? []
const texts = () => list().map(({ content }) => content)

let clientIds = 0
const write = (content: string) =>
  omid.ask('channel:message', {
    channelId,
    content,
    type: 'text',
    replyTo: null,
    tempId: 't',
    clientId: `omid-${++clientIds}`,
  })

afterAll(() => chat().logout())

beforeEach(async () => {
  omid?.close()
  await signInAnew()
  await channels().loadServers()
  serverId = channels().servers[0]?.id ?? 0
  const detail = await channels().loadServer(serverId)
  channelId = detail?.channels.find(({ type }) => type === 'text')?.id ?? 0
  omid = new TestDevice(service, 'omid')
  await omid.connect()
  omid.emit('channel:join', channelId)
})

async function open() {
  channels().openChannel(channelId)
  await eventually(() => expect(channels().historyLoaded[channelId]).toBe(true))
}

test('two people talk in a channel', async () => {
  await open()
  await write('one')
  await eventually(() => expect(texts().at(-1)).toBe('one'))
  channels().send(channelId, { content: 'two' })
  expect(list().at(-1)).toMatchObject({ content: 'two', sending: true })
  await eventually(() => expect(list().at(-1)?.id).toBeGreaterThan(0))
  expect(texts().slice(-2)).toEqual(['one', 'two'])

  const mine = list().at(-1)?.id ?? 0
  await omid.rest(`PUT /channels/${channelId}/messages/${mine}/reactions/${encodeURIComponent('👍')}`)
  await eventually(() => expect(list().at(-1)?.reactionCounts).toEqual([{ e: '👍', n: 1, me: false }]))
  await channels().toggleReaction(channelId, mine, '👍')
  await eventually(() => expect(list().at(-1)?.reactionCounts).toEqual([{ e: '👍', n: 2, me: true }]))
  await omid.rest(`PUT /channels/${channelId}/pins/${mine}`)
  await eventually(() =>
    expect([list().at(-1)?.pinned, usePinRev.getState().rev[channelId]]).toEqual([true, 1]),
  )
})

test('what is written elsewhere counts until it is read', async () => {
  await open()
  channels().closeChannel(channelId)
  const unread = () => channels().details[serverId]?.channels.find(({ id }) => id === channelId)
  const before = unread()?.unreadCount ?? 0
  await write('hello @sara')
  await eventually(() => expect(unread()).toMatchObject({ unreadCount: before + 1, mentionCount: 1 }))
  await open()
  await eventually(() => expect(unread()).toMatchObject({ unreadCount: 0, mentionCount: 0 }))
  // The service learns of it too, and then counts the same.
  const countsOf = (rows: { unreadCount: number }[]) => rows.map(({ unreadCount }) => unreadCount)
  const compare = async () => expect(countsOf(await api.myServers())).toEqual(countsOf(channels().servers))
  await vi.waitFor(compare, { timeout: 5000, interval: 200 })
})

test('every message stands once on both sides, whatever the connection does', async () => {
  const seed = Number(process.env.SEED ?? Date.now() % 1e6)
  const { random, oneOf } = chanceFrom(seed)
  const troubles = [
    () => service.control.cutSockets({ user: 'sara' }),
    () => service.control.addFault({ on: 'channel:message', what: 'drop', times: 1 }),
    () => service.control.addFault({ on: 'channel:message', what: 'repeat', times: 1 }),
    () => service.control.addFault({ on: 'channel:message:sent', what: 'drop', times: 1 }),
    () => service.control.addFault({ on: 'channel:message:new', what: 'drop', times: 1 }),
    () => pause(random() * 60),
    () => {},
  ]
  await open()
  const sent: string[] = []
  for (let round = 0; round < 20; round += 1) {
    await oneOf(troubles)()
    channels().send(channelId, { content: `sara ${round}` })
    // The trouble may have struck this acknowledgement.
    await write(`omid ${round}`).catch(() => null)
    sent.push(`sara ${round}`, `omid ${round}`)
  }
  service.control.liftFaults()
  await eventually(() => {
    expect(
      list().every(({ id }) => id > 0),
      `seed ${seed}`,
    ).toBe(true)
    expect(texts().slice(-sent.length).sort(), `seed ${seed}`).toEqual([...sent].sort())
  })
  const stored = await api.channelMessages(channelId)
  const held = list().slice(-stored.length)
  expect(held.map(({ id }) => id)).toEqual(stored.map(({ id }) => id))
})

test('older pages join without a hole', async () => {
  for (let i = 0; i < 70; i += 1) await write(`n${i}`)
  await open()
  while (channels().hasOlder[channelId]) await channels().loadOlder(channelId)
  const ids = list().map(({ id }) => id)
  expect(ids).toEqual([...new Set(ids)].sort((a, b) => a - b))
  expect(texts().slice(-70)).toEqual(Array.from({ length: 70 }, (_, i) => `n${i}`))
})

test('who is removed from a server loses it at once', async () => {
  await open()
  await omid.rest(`DELETE /servers/${serverId}/members/${chat().user?.id}`)
  await eventually(() => expect(channels().removed[serverId]).toBe('kicked'))
  expect(channels()).toMatchObject({ activeChannelId: null, messages: {} })
  expect(channels().servers.some(({ id }) => id === serverId)).toBe(false)
})

test('nothing of one account reaches the next', async () => {
  await open()
  const slow = [channels().loadServers(), channels().loadServer(serverId), channels().loadOlder(channelId)]
  channels().send(channelId, { content: 'from sara' })
  await chat().logout()
  await chat().login('liam', PASSWORD)
  await Promise.all(slow)
  await online()
  expect(channels()).toMatchObject({ servers: [], details: {}, messages: {}, activeChannelId: null })
  await loadBlocked()
  await blockUser({ id: omid.id })
  expect(useBlocked.getState().list.map(({ id }) => id)).toEqual([omid.id])
})

test('answers that were held up until the next account is there change nothing', async () => {
  const paths = ['/chats', '/servers/mine', '/servers/:id', '/users/blocked/list', '/contacts']
  const held = paths.map((path) => `GET ${path}`)
  service.service.log.clear()
  for (const on of held) service.control.addFault({ on, what: 'hold', times: 1 })
  const late = [
    chat().fetchConversations(),
    channels().loadServers(),
    channels().loadServer(serverId),
    loadBlocked(true),
    useContacts.getState().load(),
  ]
  // What has not left yet at the end of a session never does, and the next account would be held up.
  await eventually(() => {
    for (const name of held) expect(service.control.log({ name })).not.toEqual([])
  })
  await chat().logout()
  await chat().login('liam', PASSWORD)
  await online()
  await Promise.all([channels().loadServers(), loadBlocked(), useContacts.getState().load()])
  const states = () => [chat(), channels(), useBlocked.getState(), useContacts.getState()]
  const before = states()
  service.control.releaseHeld()
  await Promise.allSettled(late)
  expect(states()).toEqual(before)
})

test('the phone book finds friends, and changes alone are sent later', async () => {
  const person = (firstName: string, number: string) => ({
    firstName,
    lastName: '',
    name: '',
    numbers: [number],
  })
  const keep = (...entries: ReturnType<typeof person>[]) =>
    files.write('tavik-phonebook.json', JSON.stringify(entries))
  const phone = service.control.signIn({ user: 'omid' }).user.phone ?? ''
  keep(person('امید کار', phone), person('Nobody', '09120000001'))
  useContacts.getState().agree()
  const found = await useContacts.getState().syncNow({ force: true })
  expect(found?.answer.onTavik.map(({ userId }) => userId)).toEqual([omid.id])
  expect(useContacts.getState().savedNames[omid.id]).toBe('امید کار')

  keep(person('امید', phone))
  const again = await useContacts.getState().syncNow({ force: true })
  expect(again?.sent).toHaveLength(1)
  expect(useContacts.getState().savedNames[omid.id]).toBe('امید')
  expect(getSocket()?.connected).toBe(true)
})
