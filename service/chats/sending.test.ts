/*
 * Checks sending from end to end with connected test devices: storing once, telling the right
 * devices, refusing bad drafts, blocking, and counting unread messages. Two devices belong to Sara
 * and one to Omid, since much of what is checked depends on which device sent and which only
 * listens. The tests share one service, which is reset before each of them, so the order they run
 * in does not matter. Most of them send by socket and look at the outcome through events or REST.
 */
import { beforeEach, expect, it } from 'vitest'
import type { Conversation, Message, Server, ServerDetail } from '@/core/protocol'
import { TestDevice } from '../testDevice'
import { service } from '../testLive'

let sara: TestDevice
let saraToo: TestDevice
let omid: TestDevice
let chat: Conversation

beforeEach(async () => {
  // Comes before the devices connect, because a reset cuts all sockets and puts the seed back.
  service.control.reset()
  sara = new TestDevice(service, 'sara')
  saraToo = new TestDevice(service, 'sara')
  omid = new TestDevice(service, 'omid')
  await Promise.all([sara, saraToo, omid].map((device) => device.connect()))
  chat = await rowOf(omid)
})

/** The private chat of the two, as one of them sees it. */
async function rowOf(device: TestDevice): Promise<Conversation> {
  const other = device === omid ? sara : omid
  const rows = (await device.rest<Conversation[]>('GET /chats')).body
  // The chat comes from the seed; the error below shows at once if the seed no longer has it.
  const row = rows.find((candidate) => candidate.otherUser?.id === other.id)
  if (!row) throw new Error('The two have no chat')
  return row
}

/**
 * Reads the chat when called, so it can be used only inside a test, after the setup has run.
 */
const draft = (clientId: string, content = 'سلام') => ({
  conversationId: chat.id,
  type: 'text',
  content,
  clientId,
  tempId: `temp-${clientId}`,
})

it('stores a message once, however often it is sent', async () => {
  // The first try fails for the sender, who then repeats it with the same client id, as an app
  // would after a lost answer.
  service.control.addFault({ on: 'message:send', what: 'drop', times: 1 })
  await expect(sara.ask('message:send', draft('c1'))).rejects.toThrow()
  const first = await sara.ask('message:send', draft('c1'))
  // Three days later and from the other device, the same client id must still lead to the same
  // message: it is remembered per account, with no time limit.
  service.control.moveClock({ ms: 3 * 86_400_000 })
  const later = await saraToo.ask('message:send', draft('c1'))
  expect(later).toEqual(first)
  expect(first).toMatchObject({ ok: true, message: { clientId: 'c1', content: 'سلام' } })

  await omid.settle()
  expect(omid.payloads('message:new')).toHaveLength(1)
  const hits = await omid.rest<Message[]>(`GET /chats/${chat.id}/messages?limit=50`)
  expect(hits.body.filter((message) => message.clientId === 'c1')).toHaveLength(1)
})

it('stores a channel message once over socket and REST together', async () => {
  const servers = (await sara.rest<Server[]>('GET /servers/mine')).body
  const detail = (await sara.rest<ServerDetail>(`GET /servers/${servers[0]?.id}`)).body
  const channelId = detail.channels.find((channel) => channel.type === 'text')?.id ?? 0
  const message = { channelId, type: 'text', content: 'یک بار', clientId: 'r1', tempId: 't' }
  const bySocket = await sara.ask('channel:message', message)
  const byRest = await sara.rest(`POST /channels/${channelId}/messages`, message)
  // Equal bodies include equal ids, so the second way found the stored message instead of making
  // another.
  expect(byRest.body).toEqual(bySocket.message)
})

it('tells every device but the one that sent', async () => {
  await sara.ask('message:send', draft('c2'))
  await Promise.all([sara, saraToo, omid].map((device) => device.settle()))
  // The sending device hears of its message through "message:sent" alone; Sara's other device gets
  // it as new, just like Omid's.
  expect([sara, saraToo, omid].map((device) => device.payloads('message:new').length)).toEqual([0, 1, 1])
  expect([sara, saraToo].map((device) => device.payloads('message:sent').length)).toEqual([1, 0])
})

// Each row spoils a valid draft. Blanks alone and an image without a file count as empty; a system
// line, a foreign address and a path that climbs out of the uploads are invalid.
it.each([
  ['empty', { content: '  ' }],
  ['empty', { type: 'image', fileUrl: null }],
  ['invalid', { type: 'system' }],
  ['invalid', { type: 'image', fileUrl: 'https://elsewhere.example/a.png' }],
  ['invalid', { type: 'image', fileUrl: '/uploads/../secret' }],
])('refuses as %s: %o', async (error, fields) => {
  expect(await sara.ask('message:send', { ...draft('bad'), ...fields })).toMatchObject({ ok: false, error })
})

it('lets nothing through between two people once one has blocked the other', async () => {
  // Omid alone blocks, yet both directions are refused.
  await omid.rest(`POST /users/block/${sara.id}`)
  expect(await sara.ask('message:send', draft('c3'))).toMatchObject({ ok: false, error: 'blocked' })
  expect(await omid.ask('message:send', draft('c4'))).toMatchObject({ ok: false, error: 'blocked' })
  // Typing has no answer to look at, so the test checks that nothing arrived at Omid's.
  sara.emit('typing:start', { conversationId: chat.id })
  await omid.settle()
  expect(omid.payloads('typing:start')).toEqual([])
})

it('counts what is unread, and forgets it when read or cleared', async () => {
  const counts = async () => {
    const { unreadCount, mentionCount } = await rowOf(omid)
    return [unreadCount, mentionCount]
  }
  // Loading a page marks the chat as read, which makes the counts start from zero.
  await omid.rest(`GET /chats/${chat.id}/messages?limit=50`)
  expect(await counts()).toEqual([0, 0])
  await sara.ask('message:send', draft('u1'))
  const second = await sara.ask('message:send', draft('u2', 'ببین @omid'))
  const third = await sara.ask('message:send', draft('u3'))
  const idOf = (answer: Record<string, unknown>) => (answer.message as Message).id
  expect(await counts()).toEqual([3, 1])

  // With peek the same page leaves the counts alone.
  await omid.rest(`GET /chats/${chat.id}/messages?limit=50&peek=1`)
  expect(await counts()).toEqual([3, 1])
  // Deleting an unread message lowers the count from 3 to 2; the mention stays, as it is in the
  // second one.
  sara.emit('message:delete', { conversationId: chat.id, messageId: idOf(third) })
  await sara.settle()
  expect(await counts()).toEqual([2, 1])
  // Reading up to the second message covers the first as well, and the third is deleted, so
  // nothing is left unread.
  omid.emit('message:seen', { conversationId: chat.id, messageId: idOf(second) })
  await omid.settle()
  expect(await counts()).toEqual([0, 0])
  await sara.settle()
  expect(sara.payloads('message:seen')).toContainEqual({
    conversationId: chat.id,
    messageId: idOf(second),
    userId: omid.id,
  })

  await sara.ask('message:send', draft('u4'))
  const cleared = await omid.rest<{ clearedId: number }>(`POST /chats/${chat.id}/clear`)
  expect(await counts()).toEqual([0, 0])
  expect((await omid.rest(`GET /chats/${chat.id}/messages?limit=50`)).body).toEqual([])
  expect(await rowOf(omid)).toMatchObject({ clearedId: cleared.body.clearedId, lastMessage: null })
  // Clearing empties the chat for Omid only; Sara still sees the last message.
  expect((await rowOf(sara)).lastMessage).toBe('سلام')
})
