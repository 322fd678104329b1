import { expect, it } from 'vitest'
import { seeds, testTalk } from '@/messaging/testTalk'
import { outage, settle, testChat } from './testChat'

type Send = ReturnType<ReturnType<typeof testChat>['sends']>[number]

/** Others and the user write while connection, answers and screens come and go. */
it.each(seeds(process.env.WALKS))('a chat is whole in the end, whatever happened: seed %i', async (seed) => {
  localStorage.clear()
  const talk = testTalk(seed, { conversationId: 1 })
  const t = testChat()
  t.service.messages[1] = talk.stored
  let isConnected = false
  let noted = 0
  /** Sends without an answer yet. */
  const open = new Set<Send>()
  const releases: (() => Promise<void>)[] = []
  const start = (step: Promise<unknown>) => void step.catch(() => {})

  async function connect() {
    if (!isConnected) await t.connect()
    isConnected = true
  }
  async function disconnect() {
    isConnected = false
    await t.disconnect()
    for (const send of open) send.answer(new Error('socket has been disconnected'))
    open.clear()
  }
  async function write(count: number) {
    for (let i = 0; i < count; i++) {
      const message = talk.store()
      if (isConnected) await t.event('message:new', message)
    }
  }
  async function edit() {
    const edited = talk.edit()
    if (!edited || !isConnected) return
    await t.event('message:edited', { conversationId: 1, messageId: edited.id, content: edited.content })
  }
  function take(send: Send | undefined, isAnswerLost = false) {
    if (!send) return
    const message = talk.take(send.payload as never)
    if (isAnswerLost) return
    open.delete(send)
    send.answer(null, { ok: true, message: structuredClone(message) })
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
  while (t.chat().hasOlder[1]) await t.chat().loadOlder(1)
  expect(talk.asTold(t.list(1))).toEqual(talk.asTold(talk.stored))
})
