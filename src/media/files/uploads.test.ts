import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { bringToFront, holdToken } from '@/core/session/accountTokens'
import { newSession } from '@/core/session/sessionGuard'
import { connect, disconnect } from '@/messaging/testService'
import { addressOf } from '@/platform/media/localFiles.web'
import { uploadAll } from './pickers'
import { uploadAvatar, uploadBanner, uploadFile, uploadForMessage } from './uploads'

vi.mock('@/core/service/socket', async () => (await import('@/messaging/testService')).socketModule)

type Answer = { status: number; text?: string } | 'cut'

/** Stands for the browser's request: each answers when the test says so. */
class Request {
  static sent: Request[] = []
  upload: { onprogress?: (event: object) => void } = {}
  onload?: () => void
  onerror?: () => void
  onabort?: () => void
  onloadend?: () => void
  status = 0
  responseText = ''
  path = ''
  headers: Record<string, string> = {}
  file: File | null = null

  open(_method: string, url: string) {
    this.path = new URL(url).pathname
  }
  setRequestHeader(name: string, value: string) {
    this.headers[name] = value
  }
  send(form: FormData) {
    const [[part, file]] = [...form] as [[string, File]]
    this.path += `#${part}`
    this.file = file
    Request.sent.push(this)
  }
  abort() {
    this.onabort?.()
    this.onloadend?.()
  }
  answer(answer: Answer) {
    if (answer === 'cut') this.onerror?.()
    else {
      this.status = answer.status
      this.responseText = answer.text ?? ''
      this.onload?.()
    }
    this.onloadend?.()
  }
}

beforeEach(() => {
  Request.sent = []
  vi.stubGlobal('XMLHttpRequest', Request)
  holdToken(1, 'secret')
  bringToFront(1)
  connect()
})
afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

const sent = (count: number) => vi.waitUntil(() => Request.sent.length >= count && Request.sent[count - 1]!)
const source = () => ({ uri: addressOf(new Blob(['hello'])), name: 'نامه.txt' })
const done = (url: string): Answer => ({ status: 201, text: JSON.stringify({ url }) })

it('sends the file under its name, with the token of the account', async () => {
  const heard: number[] = []
  const upload = uploadFile(source(), (fraction) => heard.push(fraction))
  const request = await sent(1)
  expect(request).toMatchObject({ path: '/api/upload#file', headers: { Authorization: 'Bearer secret' } })
  expect(request.file).toMatchObject({ name: 'نامه.txt', type: 'application/octet-stream', size: 5 })
  request.upload.onprogress?.({ lengthComputable: true, loaded: 1, total: 4 })
  request.upload.onprogress?.({ lengthComputable: false, loaded: 2, total: 0 })
  request.answer(done('/uploads/1'))
  expect(await upload).toEqual({ url: '/uploads/1' })
  expect(heard).toEqual([0.25])
})

it('leaves out of the answer what would not fit into a message', async () => {
  const upload = uploadFile(source())
  const text = JSON.stringify({ url: '/uploads/1', fileName: 7, fileSize: 'big', type: 'x' })
  ;(await sent(1)).answer({ status: 201, text })
  expect(await upload).toEqual({ url: '/uploads/1' })
})

it('has doors of their own for the picture and the banner of the user', async () => {
  const avatar = uploadAvatar(source())
  ;(await sent(1)).answer(done('/uploads/a'))
  const banner = uploadBanner(source())
  ;(await sent(2)).answer(done('/uploads/b'))
  expect([await avatar, await banner]).toEqual(['/uploads/a', { url: '/uploads/b', anim: null }])
  expect(Request.sent.map(({ path }) => path)).toEqual([
    '/api/upload/avatar#avatar',
    '/api/upload/banner#banner',
  ])
})

it.each<[string, Answer, { message: string; status: number }]>([
  [
    'the sentence of a refusal',
    { status: 413, text: '{"error":"بزرگ است"}' },
    { message: 'بزرگ است', status: 413 },
  ],
  ['a refusal without one', { status: 500 }, { message: 'HTTP 500', status: 500 }],
  ['a success that names no file', { status: 200, text: '{}' }, { message: 'HTTP 200', status: 200 }],
  ['a page in place of an answer', { status: 200, text: '<html>' }, { message: 'HTTP 200', status: 200 }],
  ['a lost connection', 'cut', { message: 'network', status: 0 }],
])('fails with %s', async (_what, answer, failure) => {
  const upload = uploadFile(source())
  ;(await sent(1)).answer(answer)
  await expect(upload).rejects.toMatchObject(failure)
})

it('goes on with the new token when its own was renewed on the way, and else ends with it', async () => {
  const upload = uploadFile(source())
  const first = await sent(1)
  holdToken(1, 'renewed')
  first.answer({ status: 401 })
  const second = await sent(2)
  expect(second.headers).toEqual({ Authorization: 'Bearer renewed' })
  second.answer({ status: 401 })
  await expect(upload).rejects.toMatchObject({ status: 401 })
  expect(Request.sent).toHaveLength(2)
})

it('fails when the file has gone', async () => {
  await expect(uploadFile({ uri: 'blob:gone', name: 'a' })).rejects.toMatchObject({ message: 'network' })
  expect(Request.sent).toEqual([])
})

it('sends a file for a message again until there is a line, and posts one', async () => {
  vi.useFakeTimers()
  const upload = uploadForMessage(source(), () => {})
  await vi.advanceTimersByTimeAsync(600_000)
  for (const [at, answer] of [{ status: 429 }, { status: 502 }, 'cut'].entries()) {
    await vi.advanceTimersByTimeAsync(20_000)
    expect(Request.sent).toHaveLength(at + 1)
    Request.sent[at]?.answer(answer as Answer)
  }
  await vi.advanceTimersByTimeAsync(20_000)
  Request.sent[3]?.answer(done('/uploads/1'))
  expect(await upload).toEqual({ url: '/uploads/1' })
  await vi.advanceTimersByTimeAsync(600_000)
  expect(Request.sent).toHaveLength(4)
})

it.each<[string, Answer, (() => void) | null, number]>([
  ['a refusal', { status: 413 }, null, 1],
  ['a full disk', { status: 507 }, null, 1],
  ['another account', 'cut', newSession, 1],
  ['some minutes', 'cut', null, 16],
])('gives a file for a message up after %s', async (_what, answer, meanwhile, tries) => {
  vi.useFakeTimers()
  const upload = uploadForMessage(source(), () => {}).then(
    () => 'sent',
    () => 'failed',
  )
  await vi.advanceTimersByTimeAsync(0)
  for (let at = 0; Request.sent[at]; at += 1) {
    Request.sent[at]?.answer(answer)
    meanwhile?.()
    await vi.advanceTimersByTimeAsync(20_000)
  }
  expect(await upload).toBe('failed')
  expect(Request.sent).toHaveLength(tries)
})

it('ends with its session where the file is for a message, and only there', async () => {
  const uploads = [uploadForMessage(source(), () => {}), uploadAvatar(source())]
  await sent(2)
  newSession()
  Request.sent[1]?.answer(done('/uploads/a'))
  await expect(uploads[0]).rejects.toThrow()
  expect(await uploads[1]).toBe('/uploads/a')
})

it('keeps a file for a message for as long as there is no line', async () => {
  vi.useFakeTimers()
  disconnect()
  const upload = uploadForMessage(source(), () => {})
  await vi.advanceTimersByTimeAsync(0)
  for (let at = 0; at < 100; at += 1) {
    Request.sent[at]?.answer('cut')
    await vi.advanceTimersByTimeAsync(20_000)
  }
  Request.sent.at(-1)?.answer(done('/uploads/1'))
  expect(await upload).toEqual({ url: '/uploads/1' })
})

it('keeps a file for a message back while the account is held at a gate', async () => {
  vi.useFakeTimers()
  const upload = uploadForMessage(source(), () => {})
  await vi.advanceTimersByTimeAsync(0)
  disconnect()
  Request.sent[0]?.answer({ status: 403, text: '{"code":"contact_required"}' })
  await vi.advanceTimersByTimeAsync(600_000)
  expect(Request.sent).toHaveLength(1)
  connect()
  await vi.advanceTimersByTimeAsync(20_000)
  Request.sent[1]?.answer(done('/uploads/1'))
  expect(await upload).toEqual({ url: '/uploads/1' })
})

it('sends anew what stands still long after the line came back, and nothing that moves', async () => {
  vi.useFakeTimers()
  const uploads = Promise.all([1, 2].map(() => uploadForMessage(source(), () => {})))
  await vi.advanceTimersByTimeAsync(600_000)
  disconnect()
  connect()
  Request.sent[1]?.upload.onprogress?.({ lengthComputable: true, loaded: 1, total: 4 })
  await vi.advanceTimersByTimeAsync(600_000)
  expect(Request.sent).toHaveLength(3)
  Request.sent[1]?.answer(done('/uploads/2'))
  Request.sent[2]?.answer(done('/uploads/1'))
  expect(await uploads).toEqual([{ url: '/uploads/1' }, { url: '/uploads/2' }])
})

it('uploads two at a time, keeps the order and goes on after a failure', async () => {
  let progress = 0
  const batch = uploadAll([source(), source(), source()], (fraction) => (progress = fraction))
  const [a, b] = [await sent(1), await sent(2)]
  expect(Request.sent).toHaveLength(2)
  b.answer({ status: 413, text: '{"error":"no"}' })
  const c = await sent(3)
  c.answer(done('/uploads/c'))
  a.answer(done('/uploads/a'))
  const { results, error } = await batch
  expect(results.map((result) => result?.url ?? null)).toEqual(['/uploads/a', null, '/uploads/c'])
  expect(error).toMatchObject({ status: 413 })
  expect(progress).toBe(1)
})

it('lets nothing more go up once another account is in front', async () => {
  const batch = uploadAll([source(), source(), source()], () => {})
  const [a, b] = [await sent(1), await sent(2)]
  newSession()
  holdToken(2, 'other')
  bringToFront(2)
  a.answer(done('/uploads/a'))
  b.answer(done('/uploads/b'))
  await batch
  expect(Request.sent).toHaveLength(2)
})
