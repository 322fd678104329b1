import { isUploaded } from '@/core/isUploaded'
import { without } from '@/core/keepSame'
import type { ShopItems, Worn, WornState } from '@/core/protocol'
import { serviceNow } from '@/core/serviceTime'
import { readId } from '@/core/unknownValues'

export type ShopItem = ShopItems[number]
export type ShopItemKind = ShopItem['k']

export const SHOP_NEW_UNTIL = Date.UTC(2026, 11, 15)

const PLAY_STORE = 'com.android.vending'
const SLOTS = { deco: 'd', effect: 'e', plate: 'p' } as const

export function shopIsNew(now = serviceNow()): boolean {
  return now < SHOP_NEW_UNTIL
}

/** The Play store takes no app with a shop of its own. */
export function shopOffered(isVisible: boolean, installSource: string | null): boolean {
  return isVisible && installSource !== PLAY_STORE
}

const entriesOf = (value: unknown): [string, unknown][] =>
  typeof value === 'object' && value !== null ? Object.entries(value) : []

function cleanWorn(value: unknown): Worn | null {
  const slots = new Map(entriesOf(value))
  const worn: Worn = {}
  for (const slot of Object.values(SLOTS)) {
    const itemId = readId(slots.get(slot))
    if (itemId) worn[slot] = itemId
  }
  return Object.keys(worn).length ? worn : null
}

function cleanItems(value: unknown): ShopItems {
  const items: ShopItems = {}
  for (const [key, entry] of entriesOf(value)) {
    const { k, s } = (entry ?? {}) as Partial<ShopItem>
    if (k && Object.hasOwn(SLOTS, k) && isUploaded(s) && readId(key)) items[readId(key)] = { k, s }
  }
  return items
}

export function wornFromList(reply: Partial<WornState> | null | undefined): WornState {
  const worn: WornState['worn'] = {}
  for (const [key, value] of entriesOf(reply?.worn)) {
    const set = cleanWorn(value)
    if (set && readId(key)) worn[readId(key)] = set
  }
  return { worn, items: cleanItems(reply?.items) }
}

export function applyWorn(
  state: WornState,
  change: { userId?: unknown; worn?: unknown; items?: unknown } | null | undefined,
): WornState {
  const userId = readId(change?.userId)
  if (!userId) return state
  const set = cleanWorn(change?.worn)
  return {
    worn: set ? { ...state.worn, [userId]: set } : without(state.worn, [userId]),
    items: { ...state.items, ...cleanItems(change?.items) },
  }
}

export function wornItemOf(
  state: WornState,
  userId: number | null | undefined,
  kind: ShopItemKind,
): ShopItem | null {
  const itemId = userId && state.worn[userId]?.[SLOTS[kind]]
  const item = itemId ? state.items[itemId] : undefined
  return item?.k === kind ? item : null
}
