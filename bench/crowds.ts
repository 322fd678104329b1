import type { Locator } from 'playwright-core'
import type { TestContext } from '../e2e/harness'
import { Talker } from '../e2e/talker'
import { accountByUsername } from '../service/accounts/accounts'
import { createAccount } from '../service/accounts/newAccounts'
import type { Service } from '../service/base/service'
import type { Chat, Room } from '../service/base/world'
import { newChat } from '../service/chats/chats'
import { storeMessage } from '../service/chats/messageStore'
import { seedWorld } from '../service/seed/seed'
import { newCommunitySeat } from '../service/servers/communities'
import { addRoom, createCommunity } from '../service/servers/newCommunity'
import { lostWithin, middle, print, ROUNDS, untilNext, workClock } from './measures'

const PEOPLE = 400
const MESSAGES = 3000
const NAME = 'Harbour'
const WRITER = 'sailor_0'

/** The same talk in a private chat, in a group of several hundred people and in a channel of as many. */
export function seedCrowds(service: Service): void {
  seedWorld(service)
  const sara = accountByUsername(service.world, 'sara')
  if (!sara) throw new Error('No Sara')
  const ids = Array.from({ length: PEOPLE }, (_, number) => {
    const user = { username: `sailor_${number}`, displayName: `Sailor ${number}` }
    return createAccount(service, { user }).user.id
  })
  const server = createCommunity(service, { name: NAME, ownerId: sara.user.id })
  for (const id of ids) server.members.set(id, newCommunitySeat(server))
  const group = newChat(service, 'group', [sara.user.id, ...ids])
  Object.assign(group, { name: NAME, ownerId: sara.user.id })
  const talkIn = (place: Chat | Room, writers: number[]) => {
    for (let number = 0; number < MESSAGES; number += 1) {
      const senderId = writers[Math.floor(number / 2) % writers.length] ?? sara.user.id
      storeMessage(service, place, { senderId, type: 'text', content: `Ship ${number} has come in` })
    }
  }
  talkIn(newChat(service, 'private', [sara.user.id, ids[0] ?? 0]), [sara.user.id, ids[0] ?? 0])
  talkIn(group, ids)
  talkIn(addRoom(service, server, 'quay', 'text'), ids)
}

/** What a group and a channel full of people cost beside a private chat. */
export async function measureCrowds(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara', { lang: 'en' })
  const { page } = sara
  const worked = await workClock(page)
  const { act } = context.service.control

  const measure = async (
    name: string,
    row: Locator,
    back: Locator,
    event: 'message:send' | 'channel:message',
    place: string,
  ) => {
    const times: Record<string, number[]> = { opening: [], working: [], receiving: [], above: [] }
    const work = async (what: string, run: () => Promise<unknown>) => {
      const before = await worked()
      await run()
      await page.waitForTimeout(500)
      times[what]?.push((await worked()) - before)
    }
    const receive = async () => {
      const id = Number(new URL(page.url()).pathname.split('/').pop())
      act({ user: WRITER, event, payload: { [place]: id, type: 'text', content: 'Ahoy' } })
    }
    for (let round = 0; round < ROUNDS; round += 1) {
      await row.click({ trial: true })
      await work('working', async () =>
        times.opening?.push(await untilNext(page, 'bubble', () => row.click())),
      )
      await work('receiving', receive)
      await sara.bubble('Ahoy').last().hover()
      await page.mouse.wheel(0, -1500)
      await page.waitForTimeout(500)
      await work('above', receive)
      await back.click()
    }
    await row.click()
    await page.getByTestId('bubble').first().waitFor()
    await page.getByTestId('bubble').last().hover()
    // Older pages are fetched on the way.
    const counting = lostWithin(page, 3000)
    for (let turn = 0; turn < 50; turn += 1) {
      await page.mouse.wheel(0, -400)
      await page.waitForTimeout(50)
    }
    const lost = await counting
    await back.click()
    const [opening, working, receiving, above] = Object.values(times).map((all) => middle(all).toFixed(0))
    print(`${name}: opening, to its first painted message`, `${opening} ms, ${working} ms of work`)
    print(`${name}: work for a received message`, `${receiving} ms, ${above} ms while reading above`)
    print(`${name}: frames lost while scrolling`, lost)
  }

  const home = sara.button('common.back')
  await measure('private chat', sara.row('Sailor 0'), home, 'message:send', 'conversationId')
  await measure(`group of ${PEOPLE}`, sara.row(NAME), home, 'message:send', 'conversationId')
  await page.getByRole('tab', { name: sara.text('nav.channels') }).click()
  await page.getByTestId('server-row').filter({ hasText: NAME }).click()
  await sara.button('srv.enterServer').click()
  const channel = page.getByRole('button', { name: 'quay', exact: true })
  await measure(`channel of ${PEOPLE}`, channel, sara.button('channel.back'), 'channel:message', 'channelId')
}
