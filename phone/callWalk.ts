import assert from 'node:assert/strict'
import type * as Calls from '@/calls/callStore'
import { pause } from '@/core/pause'
import { chanceFrom } from '@/core/testChance'
import { disagreements, type Person } from './callAgreement'
import type { PhoneContext } from './harness'
import { callsOf, chatsOf, signIn } from './steps'
import { unstopped } from './unstopped'

interface Walk {
  seed: number
  rounds: number
  /** What a word takes from a phone to the service, or back: the least and the most. */
  delayMs: [least: number, most: number]
}

interface Room {
  id: number
  name: string
  serverId: number
}

/** What somebody may do now, and how the log tells of it. */
type Step = [says: string, take: () => unknown]

const NAMES = ['sara', 'omid', 'mina']
const QUESTIONS = ['android.permission.RECORD_AUDIO', 'android.permission.CAMERA']
/** Between two steps, by the slowest line: sooner than any answer, and later. */
const PAUSES = [0.05, 0.1, 0.3, 0.5, 0.7, 1, 1.5, 2]
/** By the slowest line: who calls back waits until their "no" has reached the other one, and the end them. */
const SETTLE = 6
/** So long a phone may have to do after a call. */
const AFTERWORK_MS = 6500

/** What is likelier stands twice. */
function stepsOf({ phone }: Person, chatIds: number[], rooms: Room[]): Step[] {
  const calls = callsOf(phone)
  const answer: Step = ['answers', () => calls.acceptIncoming()]
  const hangUp: Step = ['hangs up', () => calls.hangUp()]
  const steps: Step[] = [phone.isOpen() ? ['leaves the app', phone.leave] : ['comes back', phone.comeBack]]
  if (calls.incoming) steps.push(answer, answer, ['declines', () => calls.declineIncoming()])
  if (calls.call)
    steps.push(
      hangUp,
      hangUp,
      ['mutes or unmutes', () => calls.toggleMute()],
      ['turns the camera on or off', () => calls.toggleCamera()],
    )
  for (const chat of chatsOf(phone).conversations) {
    if (!chatIds.includes(chat.id)) continue
    const call: Step = [`calls in ${chat.id}`, () => calls.startCall(chat)]
    steps.push(call, [`opens ${chat.id}`, () => calls.queryParticipants(chat.id)])
    if (!calls.call) steps.push(call, [`calls in ${chat.id} by video`, () => calls.startCall(chat, 'video')])
    if (calls.ongoing[chat.id]) steps.push([`joins ${chat.id}`, () => calls.joinOngoing(chat)])
  }
  for (const room of rooms) steps.push([`joins room ${room.id}`, () => calls.joinChannel(room)])
  return steps
}

/**
 * Three people call one another at random over slow lines. After each round app and service must agree on who is
 * in which call, and in the end nothing may go on.
 */
export async function walkCalls(context: PhoneContext, { seed, rounds, delayMs }: Walk): Promise<void> {
  const { random, below, oneOf } = chanceFrom(seed)
  const [least, most] = delayMs
  const { world, tries } = context.service.service
  const people: Person[] = []
  for (const name of NAMES) {
    const phone = await signIn(context, name)
    people.push({ name, id: chatsOf(phone).user!.id, phone })
    // A question of the system takes the app off the screen until it is answered.
    for (const question of QUESTIONS)
      phone.answers[question] = async () => {
        phone.leave()
        await pause(oneOf(PAUSES) * most)
        phone.comeBack()
        if (random() < 0.25) return 'denied'
        delete phone.answers[question]
        return 'granted'
      }
  }
  const meet = ({ members }: { members: Map<number, unknown> }, least: number) =>
    people.filter(({ id }) => members.has(id)).length >= least
  const pairs = [...world.chats.values()].filter((chat) => chat.kind === 'private' && meet(chat, 2))
  const groups = [...world.chats.values()].filter((chat) => chat.kind === 'group' && meet(chat, 3))
  const rooms = [...world.rooms.values()].filter(
    ({ type, serverId }) => type === 'voice' && meet(world.communities.get(serverId)!, 3),
  )

  let log: string[] = []
  let began = 0
  const say = (text: string) => log.push(`${String(Date.now() - began).padStart(6)} ${text}`)
  for (const { name, phone } of people) {
    let last = ''
    phone.module<typeof Calls>('src/calls/callStore.ts').useCall.subscribe((now) => {
      const { phase, call, incoming, participants, notice } = now
      const place = call ? ` in ${call.scope} ${call.id} with ${participants.length}` : ''
      const ring = incoming ? `, rung in ${incoming.conversationId}` : ''
      const state = `${name}: ${phase}${place}${ring} ${notice ?? ''}`
      if (state !== last) say(`    ${state}`)
      last = state
    })
  }

  for (let round = 1; round <= rounds; round += 1) {
    log = []
    began = Date.now()
    tries.clear()
    for (const { name, phone } of people) {
      phone.delayMs = Math.round(least + (most - least) * random())
      say(`${name}'s line takes ${phone.delayMs} ms each way`)
    }
    // Few, so that people meet: often just two.
    const chats = random() < 0.5 ? [oneOf(pairs)] : [oneOf(pairs), oneOf([...pairs, ...groups])]
    const chatIds = chats.map(({ id }) => id)
    const cast = people.filter(({ id }) => chats.some(({ members }) => members.has(id)))
    const open = random() < 0.2 ? [oneOf(rooms)] : []
    for (let left = 5 + below(8); left; left -= 1) {
      const person = oneOf(cast)
      const [says, take] = oneOf(stepsOf(person, chatIds, open))
      say(`${person.name} ${says}`)
      void take()
      await pause(oneOf(PAUSES) * most)
    }
    const settleMs = SETTLE * Math.max(...people.map(({ phone }) => phone.delayMs))
    await pause(settleMs)
    const findWrong = () =>
      people.flatMap((person) =>
        [...disagreements(world, person), ...person.phone.errors].map((what) => `${person.name} ${what}`),
      )
    // A call that had to wait for the end of the last one comes later, and so does its own end.
    if (findWrong().length) await pause(settleMs)
    const wrong = findWrong()
    assert(!wrong.length, `round ${round}\n${[...wrong, ...log].join('\n')}`)

    for (const { phone } of people) {
      phone.comeBack()
      const { incoming, muted, declineIncoming, hangUp, toggleMute } = callsOf(phone)
      if (incoming) declineIncoming()
      hangUp()
      if (muted) toggleMute()
    }
    await pause(settleMs)
  }
  await pause(AFTERWORK_MS)
  for (const { name, phone } of people) assert.deepEqual(unstopped(phone.calls), [], `${name}'s phone`)
}
