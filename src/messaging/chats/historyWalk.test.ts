import { expect, it } from 'vitest'
import { seeds } from '@/core/testChance'
import { testTalk } from '@/messaging/testTalk'
import { outage, settle, testChat } from './testChat'

type Send = ReturnType<ReturnType<typeof testChat>['sends']>[number]

const WISH = /^message:(edit|delete)$/

/** Others and the user write, edit and delete while connection, answers, screens and the app itself come and go. */
it.each(seeds(process.env.WALKS))('a chat is whole in the end, whatever happened: seed %i', async (seed) => {
  localStorage.clear()
  const talk = testTalk(seed, { conversationId: 1 })
  let t = testChat()
  t.service.messages[1] = talk.stored
  let isConnected = false
  /** Connected, but nothing goes through any more, and nobody has noticed. */
  let isDead = false
  let noted = 0
  /** What the user wanted last of each message; null: that it goes. */
  const wishes = new Map<number, string | null>()
  /** Sends without an answer yet. */
  const open = new Set<Send>()
  const releases: (() => Promise<void>)[] = []
  const start = (step: Promise<unknown>) => void step.catch(() => {})

  async function connect() {
    if (!isConnected) await t.connect()
    isConnected = true
  }
  async function disconnect() {
    isConnected = isDead = false
    await t.disconnect()
    for (const send of open) send.answer(new Error('socket has been disconnected'))
    open.clear()
  }
  async function write(count: number) {
    for (let i = 0; i < count; i++) {
      const message = talk.store()
      if (isConnected && !isDead) await t.event('message:new', message)
    }
  }
  async function edit() {
    const edited = talk.edit()
    if (!edited || !isConnected || isDead) return
    await t.event('message:edited', { conversationId: 1, messageId: edited.id, content: edited.content })
  }
  function take(send: Send | undefined, isAnswerLost = false) {
    if (!send) return
    const message = talk.take(send.payload as never)
    if (isAnswerLost || isDead) return
    open.delete(send)
    send.answer(null, { ok: true, message: structuredClone(message) })
  }

  function change(content: string | null) {
    const mine = talk.oneOf(
      t.list(1).filter(({ id, senderId, isDeleted }) => id > 0 && senderId === 1 && !isDeleted),
    )
    if (!mine || !isConnected) return
    if (content === null) t.chat().deleteMessage(1, mine.id)
    else t.chat().editMessage(1, mine.id, content)
    wishes.set(mine.id, content)
  }
  /** What was sent arrives unless the line is dead; its event may be lost all the same. */
  async function carry(isEventLost = talk.random() < 0.2) {
    const arriving = t.sent.splice(0).filter(({ event }) => WISH.test(event) && !isDead)
    noted = 0
    for (const { event, payload } of arriving) {
      const { messageId, content } = payload as { messageId: number; content: string }
      const message = talk.stored.find(({ id }) => id === messageId)
      if (!message || message.isDeleted) continue
      const isDeletion = event === 'message:delete'
      Object.assign(message, isDeletion ? { content: '', isDeleted: true } : { content, isEdited: true })
      if (isEventLost) continue
      if (isDeletion) await t.event('message:deleted', { conversationId: 1, messageId })
      else await t.event('message:edited', { conversationId: 1, messageId, content })
    }
  }
  async function restart() {
    await disconnect()
    releases.length = 0
    t = testChat()
    t.service.messages[1] = talk.stored
    await t.signIn()
  }

  const steps: (() => unknown)[] = [
    connect,
    connect,
    disconnect,
    () => write(1),
    () => write(2),
    () => write(talk.random() < 0.2 ? 60 : 1),
    edit,
    () => t.chat().sendText(1, 'mine'),
    () => take(talk.oneOf([...open])),
    () => take(talk.oneOf([...open]), true),
    () => start(t.chat().openConversation(1)),
    () => t.chat().closeConversation(1),
    () => t.chat().focusConversation(1),
    () => start(t.chat().loadOlder(1)),
    () => void releases.push(t.holdAnswers()),
    () => releases.splice(talk.below(releases.length), 1)[0]?.(),
    () => t.service.failures.push(outage()),
    () => t.bringToFront(talk.random() < 0.5),
    () => t.clock.pass(talk.below(9000)),
    () => t.signIn(),
    () => change('mine, but better'),
    () => change(`mine, take ${talk.below(9)}`),
    () => change(null),
    () => void (isDead = isConnected),
    restart,
  ]
  const noteSends = () => {
    for (const send of t.sends().slice(noted)) open.add(send)
    noted = t.sends().length
  }

  await t.signIn()
  for (let step = 0; step < 80; step++) {
    await talk.oneOf(steps)?.()
    if (talk.random() < 0.7) await settle()
    noteSends()
    await carry()
  }

  for (const release of releases) await release()
  t.service.failures.length = 0
  await disconnect()
  await connect()
  noteSends()
  for (const send of open) take(send)
  start(t.chat().openConversation(1))
  await settle()
  await t.clock.pass(10_000)
  await carry(false)
  while (t.chat().hasOlder[1]) await t.chat().loadOlder(1)
  expect(talk.asTold(t.list(1))).toEqual(talk.asTold(talk.stored))
  const held = talk.stored.map(({ id, content, isDeleted }) => [id, isDeleted ? null : content] as const)
  expect(held.filter(([id]) => wishes.has(id))).toEqual([...wishes].sort(([a], [b]) => a - b))
})
