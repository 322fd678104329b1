import assert from 'node:assert/strict'
import type { Page } from 'playwright-core'
import { song } from '../service/seed/song'
import { hum } from '../service/seed/sound'
import { TestDevice } from '../service/testDevice'
import type { Message } from '../src/core/protocol'
import { countDraws, drawnWith, listenToDraws } from './drawCounter'
import { Finger } from './fingers'
import type { BrowserTest, TestContext } from './harness'
import { Talker } from './talker'

interface Sound {
  /** How much of it was played. */
  heard: number
  rate: number
  took: number
}

type Sounding = typeof globalThis & { sounds: Sound[] }

/** Notes every sound of a message that a page has played to its end. */
const listenToSounds = (page: Page) =>
  page.addInitScript(() => {
    const { prototype } = HTMLMediaElement
    const play = prototype.play
    const sounds: Sound[] = []
    Object.assign(globalThis, { sounds })
    prototype.play = function (this: HTMLMediaElement) {
      if (!this.src.includes('/uploads/')) return play.call(this)
      let start = NaN
      this.addEventListener('playing', () => (start = performance.now()), { once: true })
      this.addEventListener(
        'ended',
        () =>
          sounds.push({
            heard: this.played.end(0) - this.played.start(0),
            rate: this.playbackRate,
            took: (performance.now() - start) / 1000,
          }),
        { once: true },
      )
      return play.call(this)
    }
  })

const soundAt = async (page: Page, place: number) => {
  await page.waitForFunction((place) => (globalThis as Sounding).sounds.length > place, place)
  return page.evaluate((place) => (globalThis as Sounding).sounds[place]!, place)
}

/** Length and loudness of a sound file, as the browser decodes it. */
const decoded = (page: Page, url: string) =>
  page.evaluate(async (url) => {
    const bytes = await (await fetch(url)).arrayBuffer()
    const sound = await new OfflineAudioContext(1, 1, 48_000).decodeAudioData(bytes)
    const loudest = sound.getChannelData(0).reduce((most, sample) => Math.max(most, Math.abs(sample)), 0)
    return { seconds: sound.duration, loudest }
  }, url)

const CHAT = { sara: 'امید', omid: 'سارا' }

/** Sara and Omid in their chat, each in their own language. */
async function meet(context: TestContext, lang: 'fa' | 'en'): Promise<{ sara: Talker; omid: Talker }> {
  const [sara, omid] = await Promise.all([
    Talker.signIn(context, 'sara', { lang }),
    Talker.signIn(context, 'omid', { lang: lang === 'fa' ? 'en' : 'fa', width: 412 }),
  ])
  await listenToDraws(omid.page)
  await listenToSounds(omid.page)
  await omid.page.reload()
  await sara.row(CHAT.sara).first().click()
  await omid.row(CHAT.omid).first().click()
  await Promise.all([sara.title.waitFor(), omid.title.waitFor()])
  return { sara, omid }
}

const near = (value: number, wanted: number, room: number, what: string) =>
  assert.ok(Math.abs(value - wanted) <= room, `${what}: ${value} instead of ${wanted}`)

/** All of the sound, and no faster than it should be; a busy machine may be slower. */
function checkHeard({ heard, rate, took }: Sound, seconds: number, wantedRate: number): void {
  assert.equal(rate, wantedRate)
  near(heard, seconds, 0.3, 'what was played')
  assert.ok(took > seconds / rate - 0.5, `${seconds} seconds at ${rate} times took ${took}`)
}

async function speak(context: TestContext, lang: 'fa' | 'en'): Promise<void> {
  const { sara, omid } = await meet(context, lang)
  const notes = omid.button('chat.play')
  const before = await notes.count()
  await sara.button('chat.voice').click()
  await sara.says('chat.recording').waitFor()
  await sara.page.getByText(lang === 'fa' ? '۰:۰۳' : '0:03', { exact: true }).waitFor()
  await sara.button('chat.sendVoice').dblclick()

  await omid.page.waitForFunction(
    ([label, count]) => document.querySelectorAll(`[aria-label="${label}"]`).length > count,
    [omid.text('chat.play'), before] as const,
  )
  assert.equal(await sara.page.getByTestId('recording').count(), 0, 'the second tap records anew')
  const asked = omid.page.waitForRequest(/\/uploads\/.+\.m4a$/)
  await notes.last().click()
  const url = (await asked).url()
  const sound = await decoded(omid.page, url)
  const told = await lengthTold(context)
  assert.ok(told >= 3 && told < 6, `the note says that it has ${told} seconds`)
  near(sound.seconds, told, 0.4, 'the length of the file')
  assert.ok(sound.loudest > 0.05, 'the file is silent')

  const played = await soundAt(omid.page, 0)
  checkHeard(played, sound.seconds, 1)
  // The note has been heard, and both sides know.
  const own = sara.page.getByTestId('bubble').last()
  await own.getByLabel(sara.text('player.voiceUnplayed')).waitFor({ state: 'detached' })

  await notes.last().click()
  await omid.page
    .getByTestId('bubble')
    .getByRole('button', { name: omid.text('player.speed') })
    .click()
  const faster = await soundAt(omid.page, 1)
  checkHeard(faster, sound.seconds, 1.5)
}

const chatWithSara = async (omid: TestDevice): Promise<number> => {
  const { body } = await omid.rest<{ id: number; otherUser?: { username: string } }[]>('GET /chats')
  return body.find(({ otherUser }) => otherUser?.username === 'sara')?.id ?? 0
}

/** What the newest message says of its own length. */
async function lengthTold(context: TestContext): Promise<number> {
  const omid = new TestDevice(context.service, 'omid')
  const { body } = await omid.rest<Message[]>(`GET /chats/${await chatWithSara(omid)}/messages?peek=1`)
  return body.at(-1)?.meta?.voice?.d ?? 0
}

/** Omid sends files from a phone of his own. */
async function sender(context: TestContext) {
  const omid = new TestDevice(context.service, 'omid')
  const conversationId = await chatWithSara(omid)
  await omid.connect()
  let sent = 0
  return async (name: string, bytes: Buffer, type: string) => {
    const form = new FormData()
    form.append('file', new Blob([new Uint8Array(bytes)], { type }), name)
    const headers = { authorization: `Bearer ${omid.token}` }
    const answer = await fetch(`${context.serviceUrl}/api/upload`, { method: 'POST', body: form, headers })
    const { url, fileName, fileSize } = (await answer.json()) as Record<string, unknown>
    sent += 1
    const names = { tempId: `t${sent}`, clientId: `sound-${sent}`, conversationId }
    const file = { content: name, type: 'file', fileUrl: url, fileName, fileSize }
    await omid.ask('message:send', { ...names, ...file, replyTo: null, forwardedFromName: null })
  }
}

async function listen(context: TestContext, lang: 'fa' | 'en'): Promise<void> {
  const sara = await Talker.signIn(context, 'sara', { lang })
  await listenToDraws(sara.page)
  await sara.page.reload()
  const send = await sender(context)
  await send('track_01.mp3', song(30, { title: 'مرغ سحر', artist: 'شیدا' }), 'audio/mpeg')
  await sara.row(CHAT.sara).first().click()
  await sara.bubble('مرغ سحر').filter({ hasText: 'شیدا' }).waitFor()
  await sara.page.getByRole('button', { name: sara.text('chat.playTrack', { title: 'مرغ سحر' }) }).click()
  const bar = sara.page.getByTestId('player-bar')
  await bar.last().getByText('مرغ سحر').waitFor()

  await sara
    .bubble('مرغ سحر')
    .getByText(lang === 'fa' ? /۰:۰۱/ : /0:01/)
    .waitFor()
  await countDraws(sara.page, 'message', 'isOwn')
  await sara
    .bubble('مرغ سحر')
    .getByText(lang === 'fa' ? /۰:۰۳/ : /0:03/)
    .waitFor()
  const drawn = new Set((await drawnWith(sara.page, 'message')).map((json) => JSON.parse(json).fileName))
  assert.deepEqual([...drawn], ['track_01.mp3'], 'a playing song draws other bubbles')

  await sara.button('common.back').click()
  await sara.row('گروه').or(sara.page.getByTestId('chat-row').nth(2)).first().click()
  await sara.title.waitFor()
  await bar.last().getByText('مرغ سحر').click()
  const sheet = sara.page.getByTestId('player-sheet')
  await sheet.getByRole('button', { name: sara.text('player.pause') }).click()
  const stop = sheet.getByRole('button', { name: sara.text('player.close') })
  await stop.hover()
  const grabbed = (await stop.boundingBox())!
  await sara.page.mouse.down()
  await sara.page.mouse.move(grabbed.x + 20, grabbed.y + 120, { steps: 8 })
  await sara.page.mouse.up()
  await sheet.waitFor({ state: 'detached' })
  // Pulled away by a button, the sheet has pressed none.
  await bar.last().getByText('مرغ سحر').click()
  await sheet.getByText('شیدا').waitFor()
  const seekBar = sheet.getByTestId('seek-bar')
  const { width, height } = (await seekBar.boundingBox())!
  await seekBar.click({ position: { x: width * 0.82, y: height / 2 } })
  await sheet.getByText(lang === 'fa' ? '۰:۲۴' : '0:24', { exact: true }).waitFor()
  await sheet.getByRole('button', { name: sara.text('player.goToChat') }).click()
  await sara.bubble('مرغ سحر').waitFor()
}

async function endure(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara', { lang: 'en' })
  const send = await sender(context)
  const noise = Buffer.from(Array.from({ length: 30_000 }, (_, at) => (at * 7919) % 251))
  const endless = hum(4, 200)
  // As a recorder leaves it that was never stopped.
  endless.writeUInt32LE(0xffffffff, 4)
  endless.writeUInt32LE(0xffffffff, 40)
  const damaged = song(5, { title: 'x', artist: 'y' })
  damaged.writeUInt32BE(0x7f7f7f7f, 14)
  const files: [string, Buffer][] = [
    ['silence.wav', hum(0, 200)],
    ['nothing.mp3', Buffer.from([0])],
    ['noise.mp3', noise],
    ['endless.wav', endless],
    ['damaged.mp3', damaged],
    ['page.m4a', Buffer.from('<!doctype html>')],
  ]
  for (const [name, bytes] of files) await send(name, bytes, 'audio/mpeg')
  await sara.row(CHAT.sara).first().click()
  const player = sara.page.getByTestId('player-bar').last()
  for (const [name] of files) {
    const title = name.split('.')[0] ?? ''
    await sara.page.getByRole('button', { name: sara.text('chat.playTrack', { title }) }).click()
    if (/^(damaged|endless)/.test(name)) await player.getByText(title).waitFor()
    else await player.waitFor({ state: 'detached' })
  }
  await sara.write('Still here')
  await sara.bubble('Still here').waitFor()
}

async function hold(context: TestContext): Promise<void> {
  const sara = await Talker.signIn(context, 'sara', { touch: true, width: 360 })
  await sara.row(CHAT.sara).first().click()
  const notes = sara.button('chat.play')
  await notes.first().waitFor()
  const before = await notes.count()
  const { x, y } = (await sara.button('chat.voice').boundingBox())!
  const microphone = { x: x + 19, y: y + 19 }
  const finger = await Finger.on(sara.page)
  const strip = sara.page.getByTestId('recording')
  const press = async (ms: number) => {
    await finger.down(microphone)
    await sara.says('chat.slideToCancel').waitFor()
    await sara.page.waitForTimeout(ms)
  }

  await press(300)
  await finger.up()
  await sara.says('chat.recTooShortHold').waitFor()

  await press(1200)
  await finger.move({ x: microphone.x - 130, y: microphone.y })
  await strip.waitFor({ state: 'detached' })
  await finger.up()
  assert.equal(await notes.count(), before)

  await press(300)
  await finger.move({ x: microphone.x, y: microphone.y - 60 })
  await sara.says('chat.recording').waitFor()
  await finger.up()
  await sara.button('chat.cancelRecording').click()
  await strip.waitFor({ state: 'detached' })

  await press(1500)
  await finger.up()
  await sara.page.waitForFunction(
    ([label, count]) => document.querySelectorAll(`[aria-label="${label}"]`).length > count,
    [sara.text('chat.play'), before] as const,
  )
}

async function wave(context: TestContext, lang: 'fa' | 'en'): Promise<void> {
  const { sara, omid } = await meet(context, lang)
  await sara.button('chat.emoji').click()
  const pictures = omid.page.getByTestId('bubble').locator('img[src*="/uploads/gifs/"]')
  for (const [tab, count] of [
    ['chat.panelGifs', 1],
    ['chat.panelStickers', 2],
  ] as const) {
    await sara.page.getByRole('tab', { name: sara.text(tab), exact: true }).click()
    await sara.page.getByRole('tab', { name: sara.text('chat.gifChip_hi') }).click()
    await sara.page.getByTestId('gif-pane').getByRole('button', { name: 'hello' }).first().click()
    await pictures.nth(count - 1).waitFor()
  }
  await omid.page.waitForFunction(() =>
    [...document.querySelectorAll<HTMLImageElement>('img[src*="/uploads/gifs/"]')].every(
      (one) => one.naturalWidth,
    ),
  )
  await sara.page.getByRole('tab', { name: sara.text('chat.panelGifs'), exact: true }).click()
  const recent = sara.page.getByRole('tab', { name: sara.text('chat.gifChip_recent') })
  assert.equal(await recent.getAttribute('aria-selected'), 'true')
}

export const tests: BrowserTest[] = [
  { name: 'a voice note is heard in its full length, in Persian', run: (context) => speak(context, 'fa') },
  { name: 'a voice note is heard in its full length, in English', run: (context) => speak(context, 'en') },
  { name: 'a song plays on while one reads elsewhere, in Persian', run: (context) => listen(context, 'fa') },
  { name: 'a song plays on while one reads elsewhere, in English', run: (context) => listen(context, 'en') },
  { name: 'sound files that are none break nothing', run: endure },
  { name: 'a finger holds, cancels and locks a recording', run: hold },
  { name: 'GIFs and stickers arrive, in Persian', run: (context) => wave(context, 'fa') },
  { name: 'GIFs and stickers arrive, in English', run: (context) => wave(context, 'en') },
]
