import type { Locator, Page } from 'playwright-core'
import { countDraws, drawnWith, listenToDraws } from '../e2e/drawCounter'
import type { TestContext } from '../e2e/harness'
import { Talker } from '../e2e/talker'
import { accountByUsername } from '../service/accounts/accounts'
import { createAccount } from '../service/accounts/newAccounts'
import type { Service } from '../service/base/service'
import { seedWorld } from '../service/seed/seed'
import { newCommunitySeat } from '../service/servers/communities'
import { addRoom, addSection, createCommunity } from '../service/servers/newCommunity'
import { lostFrames, middle, print } from './measures'

const BIG = 'Metropolis'
const SMALL = 'Hamlet'
const CHANNELS = 500
const MEMBERS = 5000
const IN_VOICE = 200
const ROUNDS = 7

/** The demo world with a very large server in it, and a very small one. */
export function seedServers(service: Service): void {
  seedWorld(service)
  const sara = accountByUsername(service.world, 'sara')
  if (!sara) throw new Error('No Sara')
  for (const name of [BIG, SMALL]) {
    const server = createCommunity(service, { name, ownerId: sara.user.id })
    const isBig = name === BIG
    addRoom(service, server, 'own room', 'voice')
    const square = addRoom(service, server, 'square', 'voice')
    for (let number = 0; number < (isBig ? MEMBERS : 5); number += 1) {
      const username = `${name.toLowerCase()}_${number}`
      const { user } = createAccount(service, { user: { username, displayName: `Citizen ${number}` } })
      server.members.set(user.id, newCommunitySeat(server))
      if (number >= (isBig ? IN_VOICE : 2)) continue
      const seat = { socketId: null, seat: '', isMovable: true, muted: false, deafened: false }
      square.voices.set(user.id, seat)
    }
    for (let number = 0; number < (isBig ? CHANNELS : 5); number += 1) {
      const section = number % 25 === 0 ? addSection(service, server, `Quarter ${number / 25}`) : null
      const sectionId = section?.id ?? server.sections.at(-1)?.id ?? null
      addRoom(service, server, `street-${number}`, 'text', { sectionId })
    }
  }
}

async function untilShown(act: () => Promise<void>, shown: Locator): Promise<number> {
  const start = performance.now()
  await act()
  await shown.waitFor()
  return performance.now() - start
}

type Heard = typeof globalThis & { microphone?: MediaStream }

/** The browser's own microphone beeps without end; this lets it pause. */
async function holdMicrophone(page: Page): Promise<void> {
  await page.addInitScript(() => {
    const { mediaDevices } = navigator
    const open = mediaDevices.getUserMedia.bind(mediaDevices)
    mediaDevices.getUserMedia = async (wanted) => ((globalThis as Heard).microphone = await open(wanted))
  })
}

const hearMicrophone = (page: Page, on: boolean) =>
  page.evaluate((on) => {
    for (const track of (globalThis as Heard).microphone?.getTracks() ?? []) track.enabled = on
  }, on)

/** A server of 500 channels, 5,000 members and 200 people in voice, beside one of five. */
export async function measureServers(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara', { lang: 'en' })
  const { page } = sara
  await listenToDraws(page)
  await holdMicrophone(page)
  await page.reload()
  await page.getByRole('tab', { name: sara.text('nav.channels') }).click()
  const row = (name: string) => page.getByTestId('server-row').filter({ hasText: name })
  const back = () => sara.button('srv.backToList').click()

  const times: Record<string, number[]> = { [BIG]: [], [SMALL]: [] }
  for (let round = 0; round < ROUNDS; round += 1) {
    for (const name of [BIG, SMALL]) {
      await row(name).click()
      const enter = sara.button('srv.enterServer')
      const square = page.getByRole('button', { name: 'square', exact: true })
      // Below 200 people the button is a long way down.
      await enter.click({ trial: true })
      times[name]?.push(await untilShown(() => enter.click(), square))
      await back()
      await row(name).click()
      await enter.waitFor({ state: 'detached' })
    }
  }
  const [big = NaN, small = NaN] = [BIG, SMALL].map((name) => middle(times[name] ?? []))
  print('opening a server of 500 channels', `${big.toFixed(0)} ms, a small one ${small.toFixed(0)} ms`)

  await row(BIG).click()
  await page.getByRole('button', { name: `${sara.text('srv.joinVoice')}: own room` }).click()
  await page.waitForURL('**/call')
  await page.goBack()
  await sara.button('srv.enterServer').click()
  await page.getByTestId('speaking').waitFor()
  await countDraws(page, 'person', 'channel')
  for (let words = 0; words < 3; words += 1) {
    await hearMicrophone(page, false)
    await page.getByTestId('speaking').waitFor({ state: 'detached' })
    await hearMicrophone(page, true)
    await page.getByTestId('speaking').waitFor()
  }
  const people = new Set(await drawnWith(page, 'person')).size
  const shown = await page.getByTestId('voice-person').count()
  print('rows drawn while one person speaks and pauses', `${people} of ${shown}`)
  await countDraws(page)

  print('500 channels, 200 in voice: frames lost while scrolling', await lostFrames(page, 1))
  await sara.button('srv.manage.members').click()
  await page.getByTestId('member-row').first().waitFor()
  await page.waitForTimeout(1500)
  print('5,000 members: frames lost while scrolling', await lostFrames(page, 1))
}
