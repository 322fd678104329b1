import { create } from 'zustand'
import { getDeviceId } from '@/core/device/deviceId'
import { exchange, type HttpReply } from '@/core/service/http'
import { tokenVersionOf } from '@/core/session/sessionToken'
import { buildInfo } from '@/platform/device/buildInfo'
import { cancelAccountNotifications } from '@/platform/notices/messageNotices'
import { pushService } from '@/platform/notices/pushService'
import { files } from '@/platform/storage/files'
import {
  activeUserId,
  heldAccounts,
  keptIds,
  noteSignedOut,
  type PushSession,
  pushSessions,
  pushUserId,
  stillKept,
} from './pushAccounts'
import {
  parseRecords,
  type PushRecords,
  type PushStatus,
  type RegisterBody,
  runPushSyncAll,
  serializeRecords,
  serverSaysMulti,
  unregisterWorked,
} from './pushRegistrationRules'

const FILE = 'tavik-push.json'
const TOKEN_WAIT_MS = 20_000
const REQUEST_MS = 15_000
const UNREGISTER_MS = 8000
const SYNC_AGAIN_MS = 6 * 60 * 60 * 1000

/** The registration of the account on screen. */
export const usePushStatus = create<{ status: PushStatus | 'idle' }>()(() => ({ status: 'idle' }))

function readRecords(): PushRecords {
  return parseRecords(files.read(FILE))
}

function writeRecords(records: PushRecords): void {
  if (records.size > 0) files.write(FILE, serializeRecords(records))
  else files.remove(FILE)
}

function dropRecord(userId: number): void {
  const records = readRecords()
  if (records.delete(userId)) writeRecords(records)
}

function appVersion(): string {
  const { version, versionCode } = buildInfo
  return versionCode ? `${version || '0'} (${versionCode})` : version || '0'
}

function ask(token: string, path: string, body?: object, timeoutMs = REQUEST_MS): Promise<HttpReply> {
  const headers = { Authorization: `Bearer ${token}` }
  return exchange(body ? 'POST' : 'GET', path, { headers, body, timeoutMs })
}

async function fetchConfig(token: string): Promise<unknown> {
  const reply = await ask(token, '/push/config')
  if (reply.status === 404) return { enabled: false }
  if (!reply.ok) throw new Error(`HTTP ${reply.status}`)
  return reply.body
}

async function register(token: string, body: RegisterBody) {
  const reply = await ask(token, '/push/register', body)
  return { ok: reply.ok, multi: serverSaysMulti(reply.body) }
}

/** The status of the answer, null when none came. */
async function unregister(token: string): Promise<number | null> {
  const body = { deviceId: getDeviceId() }
  return ask(token, '/push/unregister', body, UNREGISTER_MS).then(
    (reply) => reply.status,
    () => null,
  )
}

async function deviceToken(): Promise<string | null> {
  let timer: ReturnType<typeof setTimeout> | undefined
  const late = new Promise<null>((resolve) => {
    timer = setTimeout(() => resolve(null), TOKEN_WAIT_MS)
  })
  try {
    return await Promise.race([pushService?.getToken() ?? null, late])
  } finally {
    clearTimeout(timer)
  }
}

/** Signed-out accounts, with the token that may still end their registration. */
const toUnregister = new Map<number, string>()
/** The front account's registration names an account that is gone. */
let frontIsStale = false
let syncing = false
let syncAgain = false
let lastSyncAt = 0

async function retryUnregisters(): Promise<void> {
  for (const [userId, token] of [...toUnregister]) {
    if (stillKept(userId)) {
      toUnregister.delete(userId)
      continue
    }
    const status = await unregister(token)
    const over = unregisterWorked(status) || status === 401 || status === 403
    if (over && toUnregister.get(userId) === token) toUnregister.delete(userId)
  }
}

function settleStatus({ userId, token }: PushSession, status: PushStatus | undefined): void {
  if (!status) return
  if (!stillKept(userId)) {
    if (status === 'registered') void unregister(token)
    return
  }
  if (userId === pushUserId()) usePushStatus.setState({ status })
}

/** false when there was nobody to register. */
async function syncPass(): Promise<boolean> {
  await retryUnregisters()
  const sessions = pushSessions()
  const first = sessions[0]
  if (!first) return false
  if (frontIsStale) {
    frontIsStale = false
    dropRecord(first.userId)
  }
  const statuses = await runPushSyncAll({
    now: Date.now,
    fetchConfig: () => fetchConfig(first.token),
    configure: async (config) =>
      (await pushService?.configure(config)) ?? { playServices: false, available: false },
    getToken: deviceToken,
    accounts: sessions.map(({ userId, token, front }) => ({
      userId,
      front,
      tv: tokenVersionOf(token),
      register: (body) => register(token, body),
    })),
    held: keptIds(),
    readRecord: (userId) => readRecords().get(userId) ?? null,
    writeRecord: (record) => {
      if (stillKept(record.userId)) writeRecords(readRecords().set(record.userId, record))
    },
    keepOnlyRecord: (userId) =>
      writeRecords(new Map([...readRecords()].filter(([recordOf]) => recordOf === userId))),
    deviceId: getDeviceId(),
    appVersion: appVersion(),
  })
  for (const session of sessions) settleStatus(session, statuses.get(session.userId))
  lastSyncAt = Date.now()
  return true
}

/** Brings the registrations of all accounts up to date; asked while it runs, it makes one more pass. */
export async function syncPush(): Promise<void> {
  if (!pushService) return
  syncAgain = true
  if (syncing) return
  syncing = true
  try {
    while (syncAgain) {
      syncAgain = false
      if (!(await syncPass())) return
    }
  } catch {
    // The next occasion tries again.
  } finally {
    syncing = false
  }
}

export function syncPushWhenDue(): void {
  const age = Date.now() - lastSyncAt
  if (pushSessions().length > 0 && (age < 0 || age >= SYNC_AGAIN_MS)) void syncPush()
  else void retryUnregisters()
}

async function forgetDevice(): Promise<void> {
  if (heldAccounts().length > 0 || pushUserId()) return
  try {
    await pushService?.deleteToken()
  } catch {
    // Without accounts the records are worth nothing either way.
  }
  writeRecords(new Map())
  if (pushSessions().length > 0) void syncPush()
}

/** Ends the notices of an account that leaves this device. */
export async function endPushOf(token: string | null, userId: number | null): Promise<void> {
  if (userId) {
    if (userId === activeUserId()) usePushStatus.setState({ status: 'idle' })
    noteSignedOut(userId)
    void cancelAccountNotifications(userId)
    dropRecord(userId)
  }
  if (!pushService) return
  if (token && unregisterWorked(await unregister(token))) return
  const othersHeld = heldAccounts().some(({ user }) => user.id !== userId)
  if (token && userId && othersHeld) {
    toUnregister.set(userId, token)
    frontIsStale = true
    await syncPush()
    return
  }
  await forgetDevice()
}
