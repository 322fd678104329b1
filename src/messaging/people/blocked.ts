import { create } from 'zustand'
import type { BlockedPerson } from '@/core/protocol'
import { api } from '@/core/service/api'
import { isUnanswered } from '@/core/service/apiError'
import { followSession } from '@/core/session/followSession'
import { SessionOver } from '@/core/session/sessionGuard'
import { takeTurns } from '@/core/session/takeTurns'
import { readId } from '@/core/unknownValues'

interface BlockedState {
  list: BlockedPerson[]
  /** The list was loaded in this session. */
  loaded: boolean
}

const NOBODY: BlockedState = { list: [], loaded: false }

export const useBlocked = create<BlockedState>()(() => NOBODY)

let loading: Promise<boolean> | null = null
/** Blocks and unblocks that the service took; a list asked for before one of them is out of date. */
let taken = 0
/** Side by side a block and an unblock could reach the service in the wrong order. */
const inTurn = takeTurns()
/** By person: the last of them on its way. */
const orders = new Map<number, Promise<unknown>>()

/** false when the list could not be loaded. */
export function loadBlocked(force = false): Promise<boolean> {
  if (useBlocked.getState().loaded && !force) return Promise.resolve(true)
  if (loading) return loading
  const load = fetchList().finally(() => {
    if (loading === load) loading = null
  })
  loading = load
  return load
}

async function fetchList(): Promise<boolean> {
  const takenBefore = taken
  try {
    const rows = await api.blockedList()
    if (taken !== takenBefore) return await fetchList()
    useBlocked.setState({ list: rows.filter(({ id }) => readId(id)).map(rowOf), loaded: true })
    return true
  } catch {
    return false
  }
}

type Blockable = Pick<BlockedPerson, 'id'> & Partial<BlockedPerson>

const rowOf = ({ id, username, displayName, avatar }: Blockable): BlockedPerson => ({
  id: Number(id),
  username: username || null,
  displayName: displayName || username || '',
  avatar: avatar || null,
})

const isListed = (userId: number) => useBlocked.getState().list.some(({ id }) => id === userId)

function put(row: BlockedPerson, place = Infinity): void {
  if (isListed(row.id)) return
  const { list } = useBlocked.getState()
  useBlocked.setState({ list: [...list.slice(0, place), row, ...list.slice(place)] })
}

function take(userId: number): void {
  if (isListed(userId)) useBlocked.setState(({ list }) => ({ list: list.filter(({ id }) => id !== userId) }))
}

/** Shows at once; when the service refuses, this one change is undone and the failure passes on. */
export async function blockUser(user: Blockable): Promise<void> {
  const wasListed = isListed(user.id)
  const undo = () => {
    if (!wasListed) take(user.id)
  }
  await change(api.block, user.id, () => put(rowOf(user)), undo)
}

export async function unblockUser(userId: number): Promise<void> {
  const { list } = useBlocked.getState()
  const place = list.findIndex(({ id }) => id === userId)
  const row = list[place]
  await change(
    api.unblock,
    userId,
    () => take(userId),
    () => row && put(row, place),
  )
}

async function change(
  ask: (userId: number) => Promise<unknown>,
  userId: number,
  apply: () => void,
  undo: () => void,
): Promise<void> {
  apply()
  const order = inTurn(userId, () => ask(userId))
  orders.set(userId, order)
  const isLast = () => orders.get(userId) === order
  try {
    await order
    taken += 1
    // A list loaded meanwhile may not have known it yet.
    if (isLast()) apply()
  } catch (failure) {
    if (!(failure instanceof SessionOver) && isLast()) {
      undo()
      if (isUnanswered(failure)) askAnew()
    }
    throw failure
  } finally {
    if (isLast()) orders.delete(userId)
  }
}

/** Only the answer may be lost, of this order or of one before it. */
function askAnew(): void {
  useBlocked.setState({ loaded: false })
  void loadBlocked()
}

export function useIsBlocked(userId: number | null | undefined): boolean {
  return useBlocked(({ list }) => list.some(({ id }) => id === userId))
}

export function resetBlocked(): void {
  loading = null
  orders.clear()
  useBlocked.setState(NOBODY)
}

followSession({ end: resetBlocked })
