import type { GameState } from '../pageProtocol'
import { startPage } from './bridge'
import { connect, draw, dress, follow, go, make, nobody, say, signedIn } from './kit'

const LETTERS = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789'
const MARKS = ['✕', '◯'] as const

const codeNow = () => /^\/games\/([A-Z2-9]{6})$/.exec(location.pathname)?.[1] ?? null
const newCode = () =>
  [...crypto.getRandomValues(new Uint8Array(6))].map((byte) => LETTERS[byte % LETTERS.length]).join('')

function statusOf({ players, turn, winner }: GameState, me: number): string {
  if (players.length < 2) return say('منتظر نفر دوم…', 'Waiting for a second player…')
  if (winner === 'nobody') return say('مساوی شد', 'A draw')
  if (winner !== null)
    return players[winner]?.id === me
      ? say('بردی!', 'You won!')
      : say(`${players[winner]?.name} برد`, `${players[winner]?.name} won`)
  if (players[turn]?.id === me) return say('نوبت توست', 'Your turn')
  return say(`نوبت ${players[turn]?.name}`, `${players[turn]?.name}'s turn`)
}

/** Noughts and crosses: a hub that makes rooms, and a room for two. */
startPage(() => {
  dress(say('بازی\u200cها', 'Games'))
  const session = signedIn()
  if (!session) {
    draw(nobody())
    return
  }
  const socket = connect(session.token)
  let game: GameState | null = null

  const hub = () =>
    draw(
      make('h1', {}, say('بازی\u200cها', 'Games')),
      make(
        'button',
        { class: 'main', onclick: () => go(`/games/${newCode()}`) },
        say('دوز تازه', 'New noughts and crosses'),
      ),
      make(
        'p',
        { class: 'hint' },
        say(
          'نشانی اتاق را برای دوستت بفرست تا با تو بازی کند.',
          'Send the address of the room to a friend to play.',
        ),
      ),
    )

  const room = (code: string) => {
    const state = game?.code === code ? game : null
    const copy = () => void navigator.clipboard.writeText(location.href)
    draw(
      make('h1', {}, say('اتاق ', 'Room '), make('bdi', {}, code)),
      make('p', { role: 'status' }, state ? statusOf(state, session.user.id) : '…'),
      make(
        'div',
        { class: 'board' },
        ...(state?.fields ?? []).map((holder, field) =>
          make(
            'button',
            {
              class: holder === null ? 'field' : `field taken${holder}`,
              'aria-label': `${field + 1}`,
              onclick: () => socket.emit('game:move', { code, field }),
            },
            holder === null ? '' : MARKS[holder],
          ),
        ),
      ),
      Boolean(state?.winner !== null && state) &&
        make(
          'button',
          { class: 'main', onclick: () => socket.emit('game:again', { code }) },
          say('دوباره', 'Again'),
        ),
      make('button', { onclick: copy }, say('کپی نشانی', 'Copy the address')),
    )
  }

  const render = () => {
    const code = codeNow()
    if (code) room(code)
    else hub()
  }
  const enter = () => {
    const code = codeNow()
    if (code) socket.emit('game:join', { code })
  }
  socket.on('connect', enter)
  socket.on('game:state', (state) => {
    game = state
    render()
  })
  addEventListener('moved', enter)
  follow(render)
})
