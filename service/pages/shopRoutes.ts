import { type Request, type Response, Router } from 'express'
import type { Worn, WornState } from '@/core/protocol'
import { userPlace } from '../base/live'
import { refuse } from '../base/refusal'
import type { Routes } from '../base/routes'
import { randomText } from '../base/secrets'
import type { Service } from '../base/service'
import { promiseFile } from '../files/uploads'
import type { ShopOffer } from './pageProtocol'

type Item = Omit<ShopOffer, 'picture' | 'isOwned' | 'isWorn'> & { drawing: string }

const SLOTS = { deco: 'd', effect: 'e', plate: 'p' } as const

const ring = (colors: [string, string], marks: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 120 120"><defs><linearGradient id="g" x2="1" y2="1"><stop stop-color="${colors[0]}"/><stop offset="1" stop-color="${colors[1]}"/></linearGradient></defs><circle cx="60" cy="60" r="54" fill="none" stroke="url(#g)" stroke-width="7"/>${marks}</svg>`

const ITEMS: Item[] = [
  {
    id: 1,
    kind: 'deco',
    name: { fa: 'حلقه آتش', en: 'Ring of fire' },
    price: 40,
    drawing: ring(['#ff8a3d', '#ff5fa2'], '<path d="M60 0q10 14 0 24q-10-10 0-24" fill="#ffd27a"/>'),
  },
  {
    id: 2,
    kind: 'deco',
    name: { fa: 'ماه و ستاره', en: 'Moon and star' },
    price: 25,
    drawing: ring(
      ['#6f7dff', '#3ee6c8'],
      '<circle cx="100" cy="24" r="12" fill="#ffe3b8"/><circle cx="18" cy="92" r="5" fill="#fff"/>',
    ),
  },
  {
    id: 3,
    kind: 'deco',
    name: { fa: 'باغ پسته', en: 'Pistachio garden' },
    price: 30,
    drawing: ring(
      ['#4fcf7a', '#14b89e'],
      '<circle cx="20" cy="28" r="8" fill="#b6e388"/><circle cx="102" cy="90" r="8" fill="#b6e388"/>',
    ),
  },
]

const fileName = (item: Item) => `shop-${item.id}.svg`

/** Things to wear: what there is, who owns and wears what, and paying for it. */
export function shopRoutes(service: Service): Routes {
  const pictureOf = (item: Item) => `/uploads/${fileName(item)}`
  const items = Object.fromEntries(ITEMS.map((item) => [item.id, { k: item.kind, s: pictureOf(item) }]))
  for (const item of ITEMS) promiseFile(service, fileName(item), () => Buffer.from(item.drawing))
  const wornBy = (userId: number): Worn => service.world.shop.worn.get(userId) ?? {}

  return {
    'GET /shop/state': () => ({ visible: service.options.shop }),
    'GET /shop/worn': (): WornState => ({ worn: Object.fromEntries(service.world.shop.worn), items }),

    'GET /shop/items': ({ me }): ShopOffer[] => {
      const owned = service.world.shop.owned.get(me.user.id)
      return ITEMS.map((item) => {
        const { id, kind, name, price } = item
        const isWorn = wornBy(me.user.id)[SLOTS[kind]] === id
        return { id, kind, name, price, picture: pictureOf(item), isOwned: Boolean(owned?.has(id)), isWorn }
      })
    },

    'POST /shop/orders': ({ me, body }) => {
      const itemId = body.id('itemId')
      if (!(itemId in items)) refuse(404, 'error.notFound')
      const order = randomText(16)
      service.world.shop.orders.set(order, { userId: me.user.id, itemId })
      return { payAt: `${service.bankUrl()}/bank/${order}` }
    },

    'PUT /shop/worn': ({ me, body }) => {
      const userId = me.user.id
      const item = ITEMS.find(({ id }) => id === body.id('itemId'))
      if (!item || !service.world.shop.owned.get(userId)?.has(item.id)) refuse(403, 'error.noAccess')
      const { [SLOTS[item.kind]]: _, ...others } = wornBy(userId)
      const worn = body.flag('isWorn') ? { ...others, [SLOTS[item.kind]]: item.id } : others
      const isBare = Object.keys(worn).length === 0
      if (isBare) service.world.shop.worn.delete(userId)
      else service.world.shop.worn.set(userId, worn)
      const everybody = service.world.accounts.keys()
      service.live.tell(everybody, 'shop:worn', { userId, worn: isBare ? null : worn, items })
    },
  }
}

const page = (text: string) =>
  `<!doctype html><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>Bank</title><body style="font:18px system-ui;text-align:center;padding:20vh 16px">${text}</body>`

/** Stands for a bank: an address of its own, outside the app. */
export function bankPages(service: Service): Router {
  const router = Router()
  const answer = (work: (order: string) => string | null) => (request: Request, response: Response) => {
    const text = work(String(request.params.order))
    response.status(text ? 200 : 404).send(page(text ?? 'No such order'))
  }
  router.get(
    '/bank/:order',
    answer((order) =>
      service.world.shop.orders.has(order)
        ? '<p>پرداخت آزمایشی · Test payment</p><form method="post"><button style="font:inherit;padding:12px 32px">پرداخت · Pay</button></form>'
        : null,
    ),
  )
  router.post(
    '/bank/:order',
    answer((order) => {
      const paid = service.world.shop.orders.get(order)
      if (!paid) return null
      service.world.shop.orders.delete(order)
      const { owned } = service.world.shop
      owned.set(paid.userId, new Set(owned.get(paid.userId)).add(paid.itemId))
      service.live.send([userPlace(paid.userId)], 'shop:changed')
      return 'پرداخت شد؛ به برنامه برگرد.<br>Paid. Go back to the app.'
    }),
  )
  return router
}
