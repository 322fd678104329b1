import { pause } from '@/core/pause'
import type { Server, ServerDetail } from '@/core/protocol'
import { getSocket } from '@/core/service/socket'
import { nowUtcString } from '@/i18n/format'
import { useChannels } from '@/messaging/channels/channelsStore'
import { sortConversations } from '@/messaging/chats/chatOrderRules'
import { useChat } from '@/messaging/chats/chatStore'
import '@/alerts/messageAlerts'
import { withEntry } from '@/messaging/messages/recordById'
import { aConversation, aMessage, aUser } from '@/messaging/testRecords'
import type { BenchSocket } from './socket'

const ME = 1
const CHANNEL = 900_017
const BURST = 20
const ROUNDS = 400
const WARM_UP = 100
const START = Date.UTC(2025, 0, 1)

// Ids of one user's chats lie far apart in the service.
const chatId = (index: number) => 100_003 + index * 997
const timeOf = (messageId: number) => nowUtcString(START + messageId * 1000)

interface Size {
  held: number
  chats: number
}

interface Happening {
  name: string
  event: string
  /** What the service sends as the nth event after `last`, the newest id held. */
  payload: (n: number, last: number, size: Size) => unknown
}

const incoming = (id: number, conversationId: number) =>
  aMessage({ id, conversationId, content: `message ${id}`, createdAt: timeOf(id) })

const happenings: Happening[] = [
  {
    name: 'message, open chat',
    event: 'message:new',
    payload: (n, last) => incoming(last + n, chatId(0)),
  },
  {
    name: 'message, any chat',
    event: 'message:new',
    payload: (n, last, { chats }) => incoming(last + n, chatId((n * 7919) % chats)),
  },
  {
    name: 'message, channel',
    event: 'channel:message:new',
    payload: (n, last) => ({ ...incoming(last + n, 0), conversationId: undefined, channelId: CHANNEL }),
  },
  {
    name: 'reaction',
    event: 'message:reactions',
    payload: (n, last) => ({
      conversationId: chatId(0),
      messageId: last - n,
      reactions: [{ emoji: '👍', user_id: 2 }],
    }),
  },
  {
    name: 'typing',
    event: 'typing:start',
    payload: (n) => ({ conversationId: chatId(0), userId: 2 + n, username: 'sara', displayName: 'Sara' }),
  },
]

/** A session in which the first chat and one channel are open and hold their history. */
function startOf({ held, chats }: Size) {
  const messages = Array.from({ length: held }, (_, i) => ({
    ...incoming(i + 1, chatId(0)),
    senderId: i % 2 ? ME : 2,
  }))
  const rows = Array.from({ length: chats }, (_, i) =>
    aConversation({ id: chatId(i), lastMessageTime: timeOf(-i), otherUser: null }),
  )
  const server = { id: 4, name: 'Server', mutedChannels: {} } as unknown as Server
  const channel = { id: CHANNEL, name: 'general', type: 'text', unreadCount: 0, mentionCount: 0 }
  const chat = {
    conversations: sortConversations(rows),
    messages: rows.reduce(
      (lists, { id }, i) => withEntry(lists, id, i === 0 ? messages : [incoming(1, id)]),
      {},
    ),
    typing: {},
  }
  const channels = {
    servers: [server],
    details: { 4: { ...server, channels: [channel] } as unknown as ServerDetail },
    messages: { [CHANNEL]: messages.map((message) => ({ ...message, channelId: CHANNEL })) },
    historyLoaded: { [CHANNEL]: true },
  }
  return () => {
    useChat.setState(chat)
    useChannels.setState(channels)
  }
}

const middle = (values: number[]) => values.sort((a, b) => a - b)[values.length >> 1] ?? 0

function measure({ event, payload }: Happening, size: Size): { micros: number; updates: number } {
  const socket = getSocket() as unknown as BenchSocket
  const reset = startOf(size)
  const events = Array.from({ length: BURST }, (_, n) => payload(n + 1, size.held, size))
  const times: number[] = []
  let updates = 0
  const stops = [useChat, useChannels].map((store) => store.subscribe(() => (updates += 1)))
  for (let round = -WARM_UP; round < ROUNDS; round++) {
    reset()
    updates = 0
    const start = process.hrtime.bigint()
    for (const item of events) socket.receive(event, item)
    if (round >= 0) times.push(Number(process.hrtime.bigint() - start) / 1000 / BURST)
  }
  stops.forEach((stop) => stop())
  return { micros: middle(times), updates: updates / BURST }
}

/** What no list can do without: being copied once with the new message. */
function copyTime(held: number): number {
  const list = Array.from({ length: held }, (_, id) => ({ id }))
  let copy = list
  const times = Array.from({ length: 2000 }, () => {
    const start = process.hrtime.bigint()
    copy = [...list, { id: held }]
    return Number(process.hrtime.bigint() - start) / 1000
  })
  return copy.length > held ? middle(times) : 0
}

globalThis.fetch = async () => new Response('[]', { status: 200 })
await useChat.getState().completeSignIn({ token: 'bench', user: aUser({ id: ME }) })
await pause(50)

const print = (...cells: string[]) => console.log(cells.map((cell, i) => cell.padEnd(i ? 12 : 22)).join(''))
print('event', 'held', 'chats', 'µs / event', 'updates / event')
for (const happening of happenings) {
  for (const held of [100, 1000, 10_000]) {
    for (const chats of [20, 1000]) {
      const { micros, updates } = measure(happening, { held, chats })
      print(happening.name, String(held), String(chats), micros.toFixed(1), updates.toFixed(2))
    }
  }
}
for (const held of [100, 1000, 10_000]) print('copying the list', String(held), '', copyTime(held).toFixed(1))
process.exit()
