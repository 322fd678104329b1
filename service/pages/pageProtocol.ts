/** Between the service and its own web pages; the app knows none of it. */
export interface GameState {
  code: string
  /** The first one plays the crosses. */
  players: { id: number; name: string }[]
  /** Three rows of three: who holds each field, by the player's place. */
  fields: (0 | 1 | null)[]
  turn: 0 | 1
  winner: 0 | 1 | 'nobody' | null
}

export interface Walker {
  id: number
  name: string
  /** Place in the camp, in hundredths of its width and height. */
  x: number
  y: number
}

export interface PageToService {
  'game:join': (payload: { code: string }) => void
  'game:move': (payload: { code: string; field: number }) => void
  'game:again': (payload: { code: string }) => void
  'world:enter': (payload: { worldId: number }) => void
  'world:walk': (payload: { worldId: number; x: number; y: number }) => void
}

export interface ServiceToPage {
  'game:state': (state: GameState) => void
  'world:people': (payload: { worldId: number; people: Walker[] }) => void
  'shop:changed': () => void
}

export interface ShopOffer {
  id: number
  kind: 'deco' | 'effect' | 'plate'
  name: { fa: string; en: string }
  picture: string
  /** In thousands of tomans. */
  price: number
  isOwned: boolean
  isWorn: boolean
}
