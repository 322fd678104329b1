import { expect, it } from 'vitest'
import { outage, settle, testChat } from './testChat'
import { aMessage, numbersFrom } from './testRecords'

type Send = ReturnType<ReturnType<typeof testChat>['sends']>[number]

const seeds = Array.from({ length: Number(process.env.WALKS) || 12 }, (_, i) => i + 1)

/** One chat, in which others and the user write while connection, answers and screens come and go. */
it.each(seeds)('a walk through every trouble ends with the whole history: seed %i', async (seed) => {
  localStorage.clear()
  const random = numbersFrom(seed)
  const below = (end: number) => Math.floor(random() * end)
  const oneOf = <T>(items: T[]): T | undefined => items[below(items.length)]
  const t = testChat()
  const stored = Array.from({ length: below(120) }, (_, i) => aMessage({ id: i + 1 }))
  t.service.messages[1] = stored
  const nextId = () => (stored.at(-1)?.id ?? 0) + 1

  let isConnected = false
  /** Sends that the service has not taken yet, or whose answers were lost. */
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
      const message = aMessage({ id: nextId() })
      stored.push(message)
      if (isConnected) await t.event('message:new', message)
    }
  }
  async function edit() {
    const index = stored.length - 1 - below(Math.min(stored.length, 10))
    const message = stored[index]
    if (!message) return
    const content = `${message.content}!`
    stored[index] = { ...message, content }
    const event = { conversationId: 1, messageId: message.id, content }
    if (isConnected) await t.event('message:edited', event)
  }
  function take(send: Send | undefined, isAnswerLost = false) {
    if (!send) return
    const { clientId } = send.payload
    const message = stored.find((other) => other.clientId === clientId) ?? t.stored(send, nextId())
    if (message.id === nextId()) stored.push(message)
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
    () => write(random() < 0.2 ? 60 : 1),
    edit,
    () => t.chat().sendText(1, 'mine'),
    () => take(oneOf([...open])),
    () => take(oneOf([...open]), true),
    () => start(t.chat().openConversation(1)),
    () => t.chat().closeConversation(1),
    () => t.chat().focusConversation(1),
    () => start(t.chat().loadOlder(1)),
    () => void releases.push(t.holdAnswers()),
    () => releases.splice(below(releases.length), 1)[0]?.(),
    () => t.service.failures.push(outage()),
    () => t.bringToFront(random() < 0.5),
    () => t.clock.pass(random() * 9000),
    () => t.signIn(),
  ]
  let noted = 0
  const noteSends = () => {
    for (const send of t.sends().slice(noted)) open.add(send)
    noted = t.sends().length
  }

  await t.signIn()
  for (let step = 0; step < 80; step++) {
    await oneOf(steps)?.()
    if (random() < 0.7) await settle()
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
  expect(t.list(1).map(({ id }) => id)).toEqual(stored.map(({ id }) => id))
  const latest = (list: typeof stored) => list.slice(-50).map(({ content }) => content)
  expect(latest(t.list(1))).toEqual(latest(stored))
})
