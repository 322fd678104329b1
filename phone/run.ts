import assert from 'node:assert/strict'
import type * as Router from 'expo-router'
import { PASSWORD } from '../service/seed/people'
import { startService } from '../service/startService'
import type * as Channels from '../src/messaging/channels/channelsStore'
import type * as Chats from '../src/messaging/chats/chatStore'
import type * as Screens from '../src/start/screens'
import { bundleApp, Phone } from './phone'

// Usage: npm run phone [-- --no-build] [word in a test's name ...]

const PATIENCE_MS = 10_000
/** So long a screen gets to break: measures and news reach it late. */
const SETTLE_MS = 300

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

async function until(isSo: () => unknown, what: () => string): Promise<void> {
  for (const end = Date.now() + PATIENCE_MS; !isSo(); await pause(20)) assert(Date.now() < end, what())
}

/** Fails at once when the app complains. */
const see = (phone: Phone, text: string) =>
  until(
    () => {
      assert.deepEqual(phone.errors, [])
      return phone.text().includes(text)
    },
    () => `no "${text}" in: ${phone.text().slice(-500)}`,
  )

const chatsOf = (phone: Phone) =>
  phone.module<typeof Chats>('src/messaging/chats/chatStore.ts').useChat.getState()
const channelsOf = (phone: Phone) =>
  phone.module<typeof Channels>('src/messaging/channels/channelsStore.ts').useChannels.getState()
const routerOf = (phone: Phone) =>
  phone.module<typeof Router>('node_modules/expo-router/build/index.js').router

async function signIn(serviceUrl: string, username: string): Promise<Phone> {
  const phone = new Phone(serviceUrl)
  phone.open()
  await see(phone, 'Sign in')
  await chatsOf(phone).login(username, PASSWORD)
  const isLoaded = () => chatsOf(phone).conversations.length && channelsOf(phone).servers.length
  await until(isLoaded, () => 'chats and servers')
  return phone
}

async function openChat(phone: Phone, id: number): Promise<void> {
  routerOf(phone).push({ pathname: '/chat/[id]', params: { id } })
  await see(phone, 'Voice message')
}

/** Two friends, the first one in the chat with the other. */
async function friends(serviceUrl: string) {
  const [sara, omid] = await Promise.all([signIn(serviceUrl, 'sara'), signIn(serviceUrl, 'omid')])
  const chat = chatsOf(sara).conversations.find(({ otherUser }) => otherUser?.username === 'omid')!
  await openChat(sara, chat.id)
  return { sara, omid, chat }
}

async function call(caller: Phone, other: Phone): Promise<Phone[]> {
  caller.press('Voice call')
  await see(other, 'Answer')
  other.press('Answer')
  await Promise.all([see(caller, 'Connected'), see(other, 'Connected')])
  return [caller, other]
}

/** Each gives the phones that must have nothing to complain of. */
const tests: Record<string, (serviceUrl: string) => Promise<Phone[]>> = {
  async 'every screen opens'(serviceUrl) {
    const phone = await signIn(serviceUrl, 'sara')
    const chat = chatsOf(phone).conversations[0]!.id
    const server = channelsOf(phone).servers[0]!.id
    await channelsOf(phone).loadServer(server)
    const channel = channelsOf(phone).details[server]!.channels[0]!.id
    const ids: Record<string, number> = { 'chat/[id]': chat, 'chat-info/[id]': chat, 'channel/[id]': channel }
    const { openScreens } = phone.module<typeof Screens>('src/start/screens.ts')
    for (const [name] of openScreens.slice(1)) {
      const params = { id: ids[name] ?? server, serverId: server }
      routerOf(phone).push({ pathname: `/${name}`, params } as never)
      await pause(SETTLE_MS)
      assert.deepEqual(phone.errors, [], name)
      routerOf(phone).dismissAll()
    }
    return [phone]
  },

  async 'a call is placed and answered'(serviceUrl) {
    const { sara, omid } = await friends(serviceUrl)
    await pause(SETTLE_MS)
    return call(sara, omid)
  },

  async 'a call is placed as soon as the chat is open'(serviceUrl) {
    const { sara, omid } = await friends(serviceUrl)
    return call(sara, omid)
  },

  async 'who declines a call over a slow line can call back at once'(serviceUrl) {
    const { sara, omid, chat } = await friends(serviceUrl)
    await openChat(omid, chat.id)
    sara.delayMs = omid.delayMs = 300
    sara.press('Voice call')
    await see(omid, 'Decline')
    omid.press('Decline')
    await pause(900)
    return call(omid, sara)
  },

  async 'a push rings while the app is closed'(serviceUrl) {
    const { storage } = await signIn(serviceUrl, 'sara')
    const phone = new Phone(serviceUrl, storage)
    phone.push({ type: 'call', conversationId: '1', callerName: 'Omid', callType: 'audio' })
    const notice = () => phone.calls.find(({ name }) => name === 'NotifeeApiModule.displayNotification')
    await until(notice, () => 'a notice')
    assert.match(JSON.stringify(notice()), /"loopSound":true/)
    return [phone]
  },

  async 'a voice note goes out'(serviceUrl) {
    const { sara, omid, chat } = await friends(serviceUrl)
    sara.press('Voice message')
    await see(sara, '0:01')
    sara.press('Send voice message')
    const row = () => chatsOf(omid).conversations.find(({ id }) => id === chat.id)
    await until(
      () => row()?.lastMessageType === 'voice',
      () => 'the note on the other phone',
    )
    return [sara, omid]
  },
}

async function main(): Promise<void> {
  bundleApp({ reuse: process.argv.includes('--no-build') })
  const words = process.argv.slice(2).filter((word) => !word.startsWith('--'))
  for (const [name, run] of Object.entries(tests)) {
    if (!words.every((word) => name.includes(word))) continue
    const service = await startService({ port: 0 })
    try {
      for (const { errors } of await run(service.url)) assert.deepEqual(errors, [])
      console.log(`ok      ${name}`)
    } catch (error) {
      console.log(`FAILED  ${name}\n${error instanceof Error ? error.message : error}`)
      process.exitCode = 1
    }
    await service.close()
  }
  process.exit()
}

void main()
