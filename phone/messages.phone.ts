import assert from 'node:assert/strict'
import { pause } from '@/core/pause'
import type { Message } from '@/core/protocol'
import type { PhoneContext, PhoneTest } from './harness'
import type { Phone } from './phone'
import { channelsOf, chatsOf, chatWith, friends, routerOf, see, signIn, until } from './steps'

async function sendNote(phone: Phone): Promise<void> {
  phone.press('Voice message')
  // Shorter ones are not sent. A busy machine skips seconds, and a timer may be early by a hair.
  await until(() => /Cancel recording (?!0:00)/.test(phone.text()), 'a second')
  await pause(10)
  phone.press('Send voice message')
}

/** The system ends the app, and the user starts it again. */
function startAgain(context: PhoneContext, phone: Phone): Phone {
  phone.end()
  const again = context.phone(phone.storage)
  again.open()
  return again
}

/** What the service has of Sara's notes there. */
async function notesIn({ service }: PhoneContext, place: string): Promise<Message[]> {
  const { token } = service.control.signIn({ user: 'sara' })
  const headers = { Authorization: `Bearer ${token}` }
  const page = await fetch(`${service.url}/api${place}/messages`, { headers })
  return ((await page.json()) as Message[]).filter(({ fileName }) => /^voice-\d{13}/.test(fileName ?? ''))
}

/** What the phone keeps of messages that wait. */
const waiting = ({ storage }: Phone) =>
  Object.keys(storage.files).filter((name) => /voice-|outbox/.test(name))

const OWN_NEWS = ['message:send', 'message:sent', 'channel:message', 'channel:message:sent']

/** First there is no line, then the answers get lost, and each time the app ends. */
async function endTwice(context: PhoneContext, kind: 'chat' | 'channel'): Promise<void> {
  const { control } = context.service
  const first = await signIn(context, 'sara')
  const server = channelsOf(first).servers[0]!.id
  await channelsOf(first).loadServer(server)
  const id =
    kind === 'chat'
      ? chatWith(first, 'omid').id
      : channelsOf(first).details[server]!.channels.find(({ type }) => type === 'text')!.id
  const open = async (phone: Phone) => {
    await until(() => chatsOf(phone).listLoaded, 'the list')
    routerOf(phone).push({ pathname: `/${kind}/[id]`, params: { id, serverId: server } } as never)
  }
  const arrived = () => notesIn(context, `/${kind}s/${id}`)

  control.addFault({ on: 'POST /upload', what: 'answer', status: 503 })
  await open(first)
  await see(first, 'Voice message')
  await sendNote(first)
  await see(first, 'Sending')

  const second = startAgain(context, first)
  await open(second)
  await see(second, 'Sending')
  assert.deepEqual(await arrived(), [])
  for (const on of OWN_NEWS) control.addFault({ on, what: 'drop' })
  control.liftFaults({ on: 'POST /upload' })
  await until(async () => (await arrived()).length, 'the note')

  const third = startAgain(context, second)
  control.liftFaults()
  await until(() => waiting(third).length === 0, 'an outbox without the note')
  assert.equal((await arrived()).length, 1)
}

export const tests: PhoneTest[] = [
  {
    name: 'a voice note goes out',
    async run(context) {
      const { sara, omid, chat } = await friends(context)
      await sendNote(sara)
      const row = () => chatsOf(omid).conversations.find(({ id }) => id === chat.id)
      await until(() => row()?.lastMessageType === 'voice', 'the note on the other phone')
    },
  },
  {
    name: 'a voice note that the service refuses can be sent again or deleted',
    async run(context) {
      const { sara, chat } = await friends(context)
      const { control } = context.service
      const arrived = () => notesIn(context, `/chats/${chat.id}`)
      // A full disk: it is not tried again by itself.
      const full = { on: 'POST /upload', what: 'answer', status: 507 } as const
      control.addFault(full)
      await sendNote(sara)
      await see(sara, 'Not sent')
      control.liftFaults()
      sara.press('Try again')
      await until(async () => (await arrived()).length, 'the note')

      // A second tap must not record anew.
      await pause(1000)
      control.addFault(full)
      await sendNote(sara)
      await see(sara, 'Not sent')
      sara.press('Delete')
      await until(() => waiting(sara).length === 0, 'the end of both')
      assert(!sara.text().includes('Not sent'))
      assert.equal((await arrived()).length, 1)
    },
  },
  ...(['chat', 'channel'] as const).map((kind) => ({
    name: `a voice note outlives the app, and arrives once in a ${kind}`,
    run: (context: PhoneContext) => endTwice(context, kind),
  })),
]
