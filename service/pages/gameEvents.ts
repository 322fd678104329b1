import { nameOf } from '../accounts/accounts'
import { userPlace } from '../base/live'
import { badRequest } from '../base/refusal'
import type { Service } from '../base/service'
import type { PageEvents } from '../base/sockets'
import type { GameState } from './pageProtocol'

const LINES = [
  [0, 1, 2],
  [3, 4, 5],
  [6, 7, 8],
  [0, 3, 6],
  [1, 4, 7],
  [2, 5, 8],
  [0, 4, 8],
  [2, 4, 6],
] as const

const emptyBoard = () => ({ fields: Array<null>(9).fill(null), turn: 0 as const, winner: null })

function winnerOf({ fields }: GameState): GameState['winner'] {
  for (const [a, b, c] of LINES) {
    const holder = fields[a]!
    if (holder !== null && holder === fields[b] && holder === fields[c]) return holder
  }
  return fields.includes(null) ? null : 'nobody'
}

/** Noughts and crosses for two, in rooms that anybody with the code may enter. */
export function gameEvents(service: Service): PageEvents {
  const gameOf = (code: string): GameState => {
    if (!/^[A-HJ-NP-Z2-9]{6}$/.test(code)) badRequest()
    const { games } = service.world
    const game = games.get(code) ?? { code, players: [], ...emptyBoard() }
    games.set(code, game)
    return game
  }
  const tell = (game: GameState, also?: number) => {
    const ids = new Set(game.players.map(({ id }) => id))
    if (also) ids.add(also)
    service.live.send([...ids].map(userPlace), 'game:state', game)
  }

  return {
    'game:join': ({ me, body }) => {
      const game = gameOf(body.text('code'))
      const { id } = me.user
      if (game.players.length < 2 && !game.players.some((player) => player.id === id)) {
        game.players.push({ id, name: nameOf(me) })
      }
      tell(game, id)
    },

    'game:move': ({ me, body }) => {
      const game = gameOf(body.text('code'))
      const field = body.number('field')
      const isFree = game.winner === null && game.fields[field] === null && game.players.length === 2
      if (!isFree || game.players[game.turn]?.id !== me.user.id) return
      game.fields[field] = game.turn
      game.turn = game.turn === 0 ? 1 : 0
      game.winner = winnerOf(game)
      tell(game)
    },

    'game:again': ({ me, body }) => {
      const game = gameOf(body.text('code'))
      if (game.winner === null || !game.players.some(({ id }) => id === me.user.id)) return
      Object.assign(game, emptyBoard())
      tell(game)
    },
  }
}
