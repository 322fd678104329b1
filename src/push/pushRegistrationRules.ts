import { parseJson, readId, recordOrNull } from '@/core/unknownValues'

/** Configures the phone's push client; the service sends it with every pass. */
export interface PushConfig {
  projectId: string
  appId: string
  apiKey: string
  senderId: string
}

/** What the app remembers of one account's registration on this device. */
export interface PushRecord {
  /** The device's push token. */
  token: string
  userId: number
  deviceId: string
  appVersion: string
  /** Version of the session token it was made with. */
  tv: number
  /** Epoch ms. */
  at: number
  /** The service knew several accounts on this device. */
  multi?: true
}

export type PushRecords = Map<number, PushRecord>

export type PushStatus =
  'off' | 'error' | 'unavailable' | 'no-services' | 'no-token' | 'current' | 'registered'

export interface RegisterBody {
  token: string
  platform: 'android'
  deviceId: string
  appVersion: string
  multi?: true
  held?: number[]
}

/** `multi`: the service answered that it takes several accounts on one device. */
type RegisterAnswer = { ok: boolean; multi?: boolean }

const HELD_MAX = 16
const REGISTER_AGAIN_MS = 24 * 60 * 60 * 1000

function configText(value: unknown): string {
  if (typeof value === 'number' && Number.isFinite(value)) return String(value)
  return typeof value === 'string' ? value.trim() : ''
}

export function parsePushConfig(reply: unknown): PushConfig | null {
  const fields = recordOrNull(reply)
  const android = fields?.enabled === true ? recordOrNull(fields.android) : null
  if (!android) return null
  const config = {
    projectId: configText(android.projectId),
    appId: configText(android.appId),
    apiKey: configText(android.apiKey),
    senderId: configText(android.senderId),
  }
  return Object.values(config).every(Boolean) ? config : null
}

export function serverSaysMulti(reply: unknown): boolean {
  return recordOrNull(reply)?.multi === true
}

function recordOf(value: unknown): PushRecord | null {
  const fields = recordOrNull(value)
  if (!fields) return null
  const { token, userId, deviceId, appVersion, tv, at, multi } = fields
  if (typeof token !== 'string' || !token || typeof userId !== 'number' || typeof deviceId !== 'string')
    return null
  return {
    token,
    userId,
    deviceId,
    appVersion: typeof appVersion === 'string' ? appVersion : '',
    tv: typeof tv === 'number' && Number.isFinite(tv) ? tv : -1,
    at: Number(at) || 0,
    ...(multi === true && { multi }),
  }
}

/** Reads the older form too, a single bare record. */
export function parseRecords(text: string | null): PushRecords {
  const stored = parseJson(text)
  const byId = recordOrNull(recordOrNull(stored)?.records)
  const records = byId ? Object.entries(byId) : [[null, stored] as const]
  const found: PushRecords = new Map()
  for (const [key, value] of records) {
    const record = recordOf(value)
    if (record && (key === null || key === String(record.userId))) found.set(record.userId, record)
  }
  return found
}

export function serializeRecords(records: PushRecords): string {
  return JSON.stringify({ v: 2, records: Object.fromEntries(records) })
}

export function needsRegister(
  previous: PushRecord | null,
  next: Omit<PushRecord, 'at'>,
  now: number,
): boolean {
  if (!previous) return true
  const fields = ['token', 'userId', 'deviceId', 'appVersion', 'tv', 'multi'] as const
  const age = now - previous.at
  return fields.some((field) => previous[field] !== next[field]) || age < 0 || age >= REGISTER_AGAIN_MS
}

/** The accounts on this device as a registration names them, its own first. */
export function heldList(ids: readonly unknown[], first: number): number[] {
  return [...new Set([first, ...ids].map(readId).filter(Boolean))].slice(0, HELD_MAX)
}

export const isRegistered = (status: PushStatus | 'idle'): boolean =>
  status === 'registered' || status === 'current'

export const unregisterWorked = (status: number | null): boolean =>
  status !== null && status >= 200 && status <= 299

interface PushClient {
  fetchConfig(): Promise<unknown>
  configure(config: PushConfig): Promise<{ playServices: boolean; available: boolean }>
  getToken(): Promise<string | null>
  now(): number
  deviceId: string
  appVersion: string
}

interface PushSync extends PushClient {
  userId: number
  tv: number
  /** Register as one of several accounts; `held` are all of them. */
  multi: boolean
  held: readonly number[]
  register(body: RegisterBody): Promise<RegisterAnswer>
  readRecord(): PushRecord | null
  writeRecord(record: PushRecord): void
}

/** Makes sure that the service reaches this device for one account. Never rejects. */
export async function runPushSync(input: PushSync): Promise<PushStatus> {
  const { userId, tv, multi, deviceId, appVersion } = input
  let reply: unknown
  try {
    reply = await input.fetchConfig()
  } catch {
    return 'error'
  }
  const config = parsePushConfig(reply)
  if (!config) return 'off'
  const client = await input.configure(config).catch(() => null)
  if (client && !client.playServices) return 'no-services'
  if (!client?.available) return 'unavailable'
  const token = await input.getToken().catch(() => null)
  if (!token) return 'no-token'

  const record = { token, userId, deviceId, appVersion, tv, ...(multi && { multi }) }
  if (!needsRegister(input.readRecord(), record, input.now())) return 'current'
  const body: RegisterBody = { token, platform: 'android', deviceId, appVersion }
  if (multi) Object.assign(body, { multi, held: heldList(input.held, userId) })
  const answer = await input.register(body).catch(() => null)
  if (!answer?.ok) return 'error'
  input.writeRecord({ ...record, at: input.now() })
  return 'registered'
}

export interface PushAccount {
  userId: number
  tv: number
  /** The account on screen. */
  front: boolean
  register(body: RegisterBody): Promise<RegisterAnswer>
}

export interface PushSyncAll extends PushClient {
  accounts: readonly PushAccount[]
  held: readonly number[]
  readRecord(userId: number): PushRecord | null
  writeRecord(record: PushRecord): void
  keepOnlyRecord(userId: number): void
}

function once<T>(ask: () => Promise<T>): () => Promise<T> {
  let answer: Promise<T> | undefined
  return () => (answer ??= ask())
}

/**
 * Registers every account, the one on screen first. A service that binds a device to one account
 * gets only that one; it may say so, or the contrary, in any of its answers.
 */
export async function runPushSyncAll(input: PushSyncAll): Promise<Map<number, PushStatus>> {
  const { now, deviceId, appVersion, accounts, held } = input
  const fetchConfig = once(input.fetchConfig)
  const getToken = once(input.getToken)
  let configured: ReturnType<PushClient['configure']> | undefined
  const configure = (config: PushConfig) => (configured ??= input.configure(config))

  let several = serverSaysMulti(await fetchConfig().catch(() => null))
  const statuses = new Map<number, PushStatus>()
  const ordered = [
    ...accounts.filter((account) => account.front),
    ...accounts.filter((account) => !account.front),
  ]
  for (const account of ordered) {
    if (!account.front && !several) continue
    const { userId, tv } = account
    const multi = several
    const status = await runPushSync({
      ...{ fetchConfig, configure, getToken, now, deviceId, appVersion },
      ...{ userId, tv, multi, held },
      register: async (body) => {
        const answer = await account.register(body)
        if (answer.ok && answer.multi) several = true
        return answer
      },
      readRecord: () => input.readRecord(userId),
      writeRecord: input.writeRecord,
    })
    statuses.set(userId, status)
    if (!multi && status === 'registered') input.keepOnlyRecord(userId)
  }
  return statuses
}
