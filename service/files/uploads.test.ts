/*
 * Checks uploading and serving over real HTTP against a service started on a free port. One
 * account is seeded and signed in before the tests, and its token is what the upload helper sends
 * unless a test passes another. The tests upload a file, then fetch the returned address and look
 * at the bytes or headers that come back.
 */
import { afterAll, beforeAll, expect, it } from 'vitest'
import type { Uploaded } from '@/core/protocol'
import { createAccount } from '../accounts/newAccounts'
import { drawPng } from '../seed/png'
import { startService, type RunningService } from '../startService'

let service: RunningService
let token: string

beforeAll(async () => {
  service = await startService({
    port: 0,
    seed: (world) => void createAccount(world, { user: { username: 'nima' } }),
  })
  token = service.control.signIn({ user: 'nima' }).token
})
afterAll(() => service.close())

async function upload(
  route: string,
  part: string,
  bytes: Buffer,
  type: string,
  name: string,
  bearer = token,
) {
  // No content type is set among the headers: fetch has to write it itself, with the boundary of
  // this form.
  const form = new FormData()
  form.append(part, new Blob([new Uint8Array(bytes)], { type }), name)
  const headers = { authorization: `Bearer ${bearer}` }
  const response = await fetch(`${service.url}/api${route}`, { method: 'POST', body: form, headers })
  return { status: response.status, body: (await response.json()) as Uploaded }
}

it('keeps the name a file came with, and gives back any range of it', async () => {
  // The pattern repeats every 251 bytes, so byte 16384 is 69 and not 0 again; a range cut from the
  // wrong place cannot pass for the right one.
  const sound = Buffer.from(Array.from({ length: 20_000 }, (_, index) => index % 251))
  const { body } = await upload('/upload', 'file', sound, 'audio/mpeg', 'آهنگ شب.mp3')
  expect(body).toMatchObject({ fileName: 'آهنگ شب.mp3', fileSize: 20_000, type: 'file' })
  // The second range asks beyond the end and is cut at byte 19999; the third means the last 128
  // bytes, from 19872. The last number is exclusive, as subarray wants it, while the header counts
  // inclusively.
  for (const [range, from, to] of [
    ['bytes=0-16383', 0, 16_384],
    ['bytes=16384-20479', 16_384, 20_000],
    ['bytes=-128', 19_872, 20_000],
  ] as const) {
    const response = await fetch(service.url + body.url, {
      headers: { range, origin: 'http://localhost:8081' },
    })
    expect(response.status).toBe(206)
    expect(response.headers.get('content-range')).toBe(`bytes ${from}-${to - 1}/20000`)
    expect(response.headers.get('access-control-expose-headers')).toContain('Content-Range')
    expect(Buffer.from(await response.arrayBuffer()).equals(sound.subarray(from, to))).toBe(true)
  }
})

it('hands a page over for saving instead of showing it', async () => {
  const { body } = await upload('/upload', 'file', Buffer.from('<script>'), 'text/html', 'page.html')
  const response = await fetch(service.url + body.url)
  expect(response.headers.get('content-disposition')).toBe('attachment')
  expect(response.headers.get('x-content-type-options')).toBe('nosniff')
  expect(response.headers.get('content-type')).not.toContain('html')
})

it('goes by what a file is, not by what it claims to be', async () => {
  const page = Buffer.from('<script>alert(1)</script>')
  // The name and type say picture but the bytes do not, so the name is kept and the file is stored
  // for saving only.
  const { body } = await upload('/upload', 'file', page, 'image/png', 'cat.png')
  expect(body).toMatchObject({ type: 'file', fileName: 'cat.png' })
  const response = await fetch(service.url + body.url)
  expect(response.headers.get('content-disposition')).toBe('attachment')
})

it('takes pictures only for people, and nothing from strangers', async () => {
  const picture = drawPng(2, 2, () => [1, 2, 3])
  expect((await upload('/upload/avatar', 'avatar', picture, 'image/png', 'me.png')).status).toBe(200)
  // This one passes the check of the claimed type and fails on its bytes; the next has real
  // picture bytes and fails on its type.
  expect((await upload('/upload/avatar', 'avatar', Buffer.from('no'), 'image/png', 'me.png')).status).toBe(
    400,
  )
  expect((await upload('/upload/avatar', 'avatar', picture, 'text/plain', 'me.txt')).status).toBe(400)
  expect((await upload('/upload', 'file', picture, 'image/png', 'a.png', 'nobody')).status).toBe(401)
})
