import { create } from 'zustand'
import type { WornState } from '@/core/protocol'
import { api } from '@/core/service/api'
import { getSocket, registerSocketHandlers } from '@/core/service/socket'
import { followSession } from '@/core/session/followSession'
import { sessionGuard } from '@/core/session/sessionGuard'
import { newsOver } from '@/messaging/newsOver'
import { buildInfo } from '@/platform/device/buildInfo'
import {
  applyWorn,
  shopOffered,
  wornFromList,
  wornItemOf,
  type ShopItem,
  type ShopItemKind,
} from './shopItemRules'

interface ShopState extends WornState {
  /** The shop is offered in this app. */
  visible: boolean
}

const NO_SHOP: ShopState = { visible: false, worn: {}, items: {} }

export const useShop = create<ShopState>()(() => NO_SHOP)

const news = newsOver<WornState>()

async function load(): Promise<void> {
  if (!getSocket()?.connected) return
  const isCurrent = sessionGuard()
  const [state, worn] = await Promise.all([
    api.shopState().catch(() => null),
    news.upToDate(api.shopWorn().then(wornFromList)).catch(() => null),
  ])
  if (!isCurrent()) return
  useShop.setState({
    ...(state && { visible: shopOffered(Boolean(state.visible), buildInfo.installSource) }),
    ...worn,
  })
}

export function useWornItem(userId: number | null | undefined, kind: ShopItemKind): ShopItem | null {
  return useShop((state) => wornItemOf(state, userId, kind))
}

registerSocketHandlers({
  connect: load,
  'shop:worn': (change) => useShop.setState(news.noted((state) => applyWorn(state, change))),
})
followSession({ begin: load, end: () => useShop.setState(NO_SHOP) })
