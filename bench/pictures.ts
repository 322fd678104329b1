import type { TestContext } from '../e2e/harness'
import { Talker } from '../e2e/talker'
import type { Service } from '../service/base/service'
import { photo } from '../service/seed/media'
import { seedWorld } from '../service/seed/seed'
import { lostWithin, print, repeat, untilNext } from './measures'

/** Behind those of the demo world: the browser has seen none of them. */
const NEW_PHOTOS = Array.from({ length: 12 }, (_, at) => 100 + at)

export function seedPictures(service: Service): void {
  seedWorld(service)
  for (const number of NEW_PHOTOS) photo(service, number)
}

/** Pictures that come in while one reads, and one that is looked at. */
export async function measurePictures(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara', { lang: 'en' })
  const { page } = sara
  await sara.row('Emma Clarke').click()
  await sara.bubble('breakfast').waitFor()
  const conversationId = Number(new URL(page.url()).pathname.split('/').pop())
  const addresses = NEW_PHOTOS.map((number) => `/uploads/landscape-${number}.png`)
  // The service draws a picture when it is first asked for it.
  for (const address of addresses) await (await fetch(context.serviceUrl + address)).arrayBuffer()

  const counting = lostWithin(page, 4000)
  for (const [at, fileUrl] of addresses.entries()) {
    const names = { tempId: `p${at}`, clientId: `picture-${at}`, conversationId }
    const payload = { ...names, type: 'image', content: '', fileUrl, fileName: `${at}.png` }
    context.service.control.act({ user: 'emma', event: 'message:send', payload })
    await page.waitForTimeout(250)
  }
  print('frames lost while twelve pictures come in', await counting)

  const newest = page.getByTestId('bubble').last().getByLabel(sara.text('chat.photo'))
  const viewed = page.getByTestId('viewed-picture')
  const open = await repeat(
    page,
    () => untilNext(page, 'viewed-picture', () => newest.click()),
    async () => {
      await page.keyboard.press('Escape')
      await viewed.waitFor({ state: 'detached' })
    },
  )
  print('opening a picture, to its first painted frame', open)
}
