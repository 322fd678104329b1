import { describe, expect, it, vi } from 'vitest'
import {
  heldList,
  needsRegister,
  parsePushConfig,
  parseRecords,
  type PushAccount,
  type PushRecord,
  type PushRecords,
  type PushSyncAll,
  type RegisterBody,
  runPushSyncAll,
  serializeRecords,
} from './pushRegistrationRules'

const DAY = 86_400_000
const android = { projectId: 123, appId: 'app', apiKey: 'key', senderId: 's' }
const record = (userId: number, more: Partial<PushRecord> = {}): PushRecord => ({
  token: 'device',
  userId,
  deviceId: 'd',
  appVersion: '1',
  tv: 0,
  at: 1000,
  ...more,
})

describe('the records file', () => {
  it('reads what it wrote, and the older single record', () => {
    const records = new Map([[7, record(7, { multi: true })]])
    expect(parseRecords(serializeRecords(records))).toEqual(records)
    expect(parseRecords(JSON.stringify(record(3)))).toEqual(new Map([[3, record(3)]]))
  })

  it('leaves out records of another account and damaged ones', () => {
    const stored = { records: { 7: record(8), 9: { userId: 9 }, 5: { ...record(5), at: 'x', tv: null } } }
    expect(parseRecords(JSON.stringify(stored))).toEqual(new Map([[5, record(5, { at: 0, tv: -1 })]]))
    for (const text of [null, '', '<html>', '[]', '4']) expect(parseRecords(text).size).toBe(0)
  })
})

it.each([
  [record(1, { at: -1 }), DAY - 2, false],
  [record(1), DAY + 1000, true],
  [record(1), 999, true],
  [record(1, { token: 'other' }), 2000, true],
  [record(1, { multi: true }), 2000, true],
  [null, 0, true],
])('whether %o registers again at %i: %s', (previous, now, again) => {
  expect(needsRegister(previous, record(1), now)).toBe(again)
})

it('takes a configuration only when it is whole', () => {
  expect(parsePushConfig({ enabled: true, android })).toEqual({ ...android, projectId: '123' })
  expect(parsePushConfig({ enabled: 1, android })).toBeNull()
  expect(parsePushConfig({ enabled: true, android: { ...android, apiKey: ' ' } })).toBeNull()
})

it('lists the own id first and at most 16', () => {
  expect(heldList(['12', 12, ' ', -3, 5.5, 9], 12)).toEqual([12, 9])
  expect(
    heldList(
      Array.from({ length: 40 }, (_, i) => i + 1),
      20,
    ),
  ).toEqual([20, ...Array.from({ length: 15 }, (_, i) => i + 1)])
})

describe('registering all accounts', () => {
  function setUp(overrides: Partial<PushSyncAll> = {}) {
    const sent: [number, RegisterBody][] = []
    let records: PushRecords = new Map([[2, record(2, { at: 0 })]])
    const account = (userId: number, front: boolean, answer = { ok: true, multi: false }): PushAccount => ({
      userId,
      front,
      tv: 0,
      register: async (body) => {
        sent.push([userId, body])
        return answer
      },
    })
    const input: PushSyncAll = {
      fetchConfig: vi.fn(async () => ({ enabled: true, android })),
      configure: vi.fn(async () => ({ playServices: true, available: true })),
      getToken: vi.fn(async () => 'device'),
      accounts: [account(2, false), account(1, true)],
      held: [1, 2],
      readRecord: (userId) => records.get(userId) ?? null,
      writeRecord: (next) => records.set(next.userId, next),
      keepOnlyRecord: (userId) => (records = new Map([...records].filter(([id]) => id === userId))),
      now: () => 2 * DAY,
      deviceId: 'd',
      appVersion: '1',
      ...overrides,
    }
    return { input, sent, account, records: () => [...records.keys()] }
  }

  it('registers only the account on screen while the service knows one', async () => {
    const { input, sent, records } = setUp()
    expect(await runPushSyncAll(input)).toEqual(new Map([[1, 'registered']]))
    expect(sent).toEqual([[1, { token: 'device', platform: 'android', deviceId: 'd', appVersion: '1' }]])
    expect(records()).toEqual([1])
  })

  it('registers the others in the same pass when an answer says that several may', async () => {
    const { input, sent, account } = setUp()
    input.accounts = [account(2, false), account(1, true, { ok: true, multi: true })]
    expect([...(await runPushSyncAll(input)).keys()]).toEqual([1, 2])
    expect(sent[1]).toEqual([2, expect.objectContaining({ multi: true, held: [2, 1] })])
    expect(input.fetchConfig).toHaveBeenCalledOnce()
    expect(input.getToken).toHaveBeenCalledOnce()
    expect(input.configure).toHaveBeenCalledOnce()
  })

  const fails = async () => Promise.reject(new Error('no'))
  it.each<[string, Partial<PushSyncAll>]>([
    ['error', { fetchConfig: fails }],
    ['off', { fetchConfig: async () => ({ enabled: false }) }],
    ['unavailable', { configure: fails }],
    ['no-services', { configure: async () => ({ playServices: false, available: false }) }],
    ['no-token', { getToken: fails }],
    ['current', { readRecord: (userId) => record(userId, { at: 2 * DAY - 1 }) }],
  ])('ends with %s', async (status, overrides) => {
    const { input, sent } = setUp(overrides)
    expect(await runPushSyncAll(input)).toEqual(new Map([[1, status]]))
    expect(sent).toEqual([])
  })
})
