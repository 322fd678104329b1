import assert from 'node:assert/strict'
import type * as Router from 'expo-router'
import type * as Calls from '@/calls/callStore'
import { pause } from '@/core/pause'
import type * as Channels from '@/messaging/channels/channelsStore'
import type * as Chats from '@/messaging/chats/chatStore'
import type { Conversation } from '@/messaging/messages/records'
import { PASSWORD } from '../service/seed/people'
import type { PhoneContext } from './harness'
import type { Phone } from './phone'

const PATIENCE_MS = 10_000

/** `what` names it, should it never be so. */
export async function until(isSo: () => unknown, what: string, patienceMs = PATIENCE_MS): Promise<void> {
  for (const end = Date.now() + patienceMs; !(await isSo()); await pause(20))
    assert(Date.now() < end, `${what} did not come`)
}

/** Fails at once when the app complains. */
export const see = (phone: Phone, text: string): Promise<void> =>
  until(() => {
    assert.deepEqual(phone.errors, [])
    return phone.text().includes(text)
  }, `"${text}"`)

/** Into a field, once it is there; what follows finds the text in it. */
export async function write(phone: Phone, field: string, text: string): Promise<void> {
  await see(phone, field)
  phone.type(field, text)
  await see(phone, text)
}

export const chatsOf = (phone: Phone) =>
  phone.module<typeof Chats>('src/messaging/chats/chatStore.ts').useChat.getState()
export const channelsOf = (phone: Phone) =>
  phone.module<typeof Channels>('src/messaging/channels/channelsStore.ts').useChannels.getState()
export const callsOf = (phone: Phone) =>
  phone.module<typeof Calls>('src/calls/callStore.ts').useCall.getState()
export const routerOf = (phone: Phone) =>
  phone.module<typeof Router>('node_modules/expo-router/build/index.js').router

export async function signIn(context: PhoneContext, username: string): Promise<Phone> {
  const phone = context.phone()
  phone.open()
  await see(phone, 'Sign in')
  await chatsOf(phone).login(username, PASSWORD)
  const isLoaded = () => chatsOf(phone).conversations.length && channelsOf(phone).servers.length
  await until(isLoaded, 'the lists')
  return phone
}

export async function openChat(phone: Phone, id: number): Promise<void> {
  routerOf(phone).push({ pathname: '/chat/[id]', params: { id } })
  await see(phone, 'Voice message')
}

export const chatWith = (phone: Phone, username: string): Conversation =>
  chatsOf(phone).conversations.find(({ otherUser }) => otherUser?.username === username)!

/** Two friends, the first one in the chat with the other. */
export async function friends(
  context: PhoneContext,
): Promise<{ sara: Phone; omid: Phone; chat: Conversation }> {
  const [sara, omid] = await Promise.all([signIn(context, 'sara'), signIn(context, 'omid')])
  const chat = chatWith(sara, 'omid')
  await openChat(sara, chat.id)
  return { sara, omid, chat }
}

export async function call(caller: Phone, other: Phone): Promise<void> {
  caller.press('Voice call')
  await see(other, 'Answer')
  other.press('Answer')
  await Promise.all([see(caller, 'Connected'), see(other, 'Connected')])
}
