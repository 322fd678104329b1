import { expect, it, vi } from 'vitest'
import { pause } from '@/core/pause'
import type { Conversation, Message } from '@/core/protocol'
import { chanceFrom } from '@/core/testChance'
import { startApp, type TestApp } from './testApp'
import { service } from './testLive'

const USERS = ['sara', 'omid', 'reza']
/** Long runs find more; every run of the suite tries another seed. */
const TROUBLE_MS = Number(process.env.SOAK_MS) || 5000
const STEP_MS = 25

const seed = Number(process.env.SOAK_SEED) || Date.now() % 1_000_000
const { random, oneOf } = chanceFrom(seed)
const chance = (share: number) => random() < share

/** Edits a message of one's own with one more "!", or reacts to one of the others. */
function changeOne(app: TestApp, chatId: number): void {
  const message = oneOf(app.chat().messages[chatId]?.slice(-8) ?? [])
  if (!message) return
  if (message.senderId !== app.chat().user?.id) app.chat().reactToMessage(chatId, message.id, '👍')
  else app.chat().editMessage(chatId, message.id, `${message.content}!`)
}

function trouble(name: string): void {
  const { control } = service
  if (chance(0.03)) control.cutSockets({ user: name })
  if (chance(0.02)) control.closeSockets({ user: name })
  if (chance(0.15)) {
    control.addFault({ on: 'message:send', what: oneOf(['drop', 'hold', 'repeat']), times: 1 })
  }
  if (chance(0.15)) {
    control.addFault({ on: 'message:sent', what: oneOf(['drop', 'hold', 'repeat']), times: 1 })
  }
  if (chance(0.1)) control.addFault({ on: 'message:new', what: 'repeat', times: 1 })
  if (chance(0.05)) control.addFault({ on: 'GET /chats/:id/messages', what: 'answer', status: 502, times: 1 })
  if (chance(0.05)) control.addFault({ on: 'GET /chats', what: 'hold', times: 1 })
  if (chance(0.1)) control.releaseHeld({})
}

it(
  'loses no message, doubles none and shows all of them alike, whatever the network does',
  async () => {
    console.log(`SOAK_SEED=${seed}`)
    const apps: TestApp[] = []
    for (const name of USERS) apps.push(await startApp(name, service))
    const rowsOf = (app: TestApp) => app.rest<Conversation[]>('/chats')
    const chatId = (await rowsOf(apps[0]!)).find((row) => row.name.startsWith('کوه'))!.id
    const open = (app: TestApp) =>
      app
        .chat()
        .openConversation(chatId)
        .catch(() => {})
    await Promise.all(apps.map(open))

    const written: string[] = []
    const end = Date.now() + TROUBLE_MS
    let restarts = 0
    while (Date.now() < end) {
      const app = oneOf(apps)
      if (chance(0.5)) {
        written.push(`${app.name} ${written.length}`)
        app.chat().sendText(chatId, written.at(-1)!)
      }
      if (chance(0.2)) changeOne(app, chatId)
      trouble(app.name)
      if (restarts < 2 && chance(0.01)) {
        restarts += 1
        app.kill()
        const again = await startApp(app.name, service)
        apps[apps.indexOf(app)] = again
        void open(again)
      }
      await pause(STEP_MS)
    }

    service.control.liftFaults()
    for (const user of USERS) service.control.cutSockets({ user })
    await vi.waitFor(() => expect(apps.filter((app) => app.outbox())).toHaveLength(0), {
      timeout: 15_000,
      interval: 100,
    })

    const stored: Message[] = []
    for (let before = ''; ; before = `&before=${stored[0]!.id}`) {
      const page = await apps[0]!.rest<Message[]>(`/chats/${chatId}/messages?limit=100&peek=1${before}`)
      if (page.length === 0) break
      stored.unshift(...page)
    }
    const texts = stored
      .map(({ content }) => content.replace(/!+$/, ''))
      .filter((content) => written.includes(content))
    expect(texts.toSorted()).toEqual(written.toSorted())

    const idsOf = (list: Pick<Message, 'id'>[] = []) => list.map(({ id }) => id)
    const asShown = (list: Pick<Message, 'id' | 'content' | 'isEdited' | 'isSeen' | 'reactions'>[] = []) =>
      list.map(({ id, content, isEdited, isSeen, reactions }) => ({
        id,
        content,
        isEdited,
        isSeen,
        reactions,
      }))
    for (const app of apps) {
      const seeAll = async () => {
        while (app.chat().hasOlder[chatId]) await app.chat().loadOlder(chatId)
        const shown = idsOf(app.chat().messages[chatId])
        expect(
          idsOf(stored)
            .filter((id) => !shown.includes(id))
            .join(),
          `missing for ${app.name}`,
        ).toBe('')
        expect(shown).toEqual(idsOf(stored))
        const latest = await app.rest<Message[]>(`/chats/${chatId}/messages?limit=50&peek=1`)
        expect(asShown(app.chat().messages[chatId]?.slice(-50))).toEqual(asShown(latest))
      }
      await vi.waitFor(seeAll, { timeout: 10_000, interval: 100 })
      const countRight = async () => {
        const { unreadCount, lastMessage } = (await rowsOf(app)).find(({ id }) => id === chatId)!
        const shown = app.chat().conversations.find(({ id }) => id === chatId)
        expect(shown).toMatchObject({ unreadCount, lastMessage })
      }
      await vi.waitFor(countRight, { timeout: 5000, interval: 100 })
      app.kill()
    }
  },
  TROUBLE_MS + 30_000,
)
