/*
 * Brings callers into a call for the tests: each signs in with a tone of their own, one rings and
 * waits until every other page has an incoming call, and those then answer. Voices are told apart
 * by tone, so the tones must differ.
 */
import { Caller } from './caller'
import type { TestContext } from './harness'

// Far from the notes of the app's own cues.
const TONES = { omid: 2000, sara: 2600, emma: 3200 }

export const callers = (context: TestContext, ...names: (keyof typeof TONES)[]) =>
  Promise.all(names.map((name) => Caller.signIn(context, name, TONES[name]))) as Promise<
    [Caller, Caller, Caller]
  >

export async function ring(caller: Caller, chatName: string, others: Caller[]): Promise<void> {
  const chat = await caller.chat(chatName)
  await caller.page.evaluate((chat) => void desk.calls().startCall(chat), chat)
  await Promise.all(others.map(({ page }) => page.waitForFunction(() => desk.calls().incoming)))
}

export const answer = ({ page }: Caller) => page.evaluate(() => void desk.calls().acceptIncoming())
export const isOver = ({ page }: Caller) => page.waitForFunction(() => desk.calls().phase === 'idle')

export async function allHearEachOther(...callers: Caller[]): Promise<void> {
  // Each direction is a pair of its own: two callers give 2 checks, three give 6.
  const pairs = callers.flatMap((ear) =>
    callers.filter((voice) => voice !== ear).map((voice) => [ear, voice]),
  )
  await Promise.all(pairs.map(([ear, voice]) => ear?.hears(voice as Caller)))
}
