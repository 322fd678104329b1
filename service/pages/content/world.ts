import type { ServerDetail } from '@/core/protocol'
import type { WorldVoiceState } from '@/web-pages/world/worldVoiceRules'
import type { Walker } from '../pageProtocol'
import { startPage } from './bridge'
import { ask, connect, draw, dress, make, nobody, say, signedIn } from './kit'

interface AppSide {
  onVoice?: (state: WorldVoiceState) => void
}
type Page = typeof globalThis & {
  __tavikApp?: AppSide
  ReactNativeWebView?: { postMessage(text: string): void }
}

const tellApp = (message: object) =>
  (globalThis as Page).ReactNativeWebView?.postMessage(JSON.stringify({ tavik: 1, ...message }))

const worldId = Number(/^\/world\/(-?\d+)/.exec(location.pathname)?.[1])

/** A camp where everybody of a server or chat can walk about; its voice is the app's. */
startPage(() => {
  dress(say('اتاق', 'Room'))
  const session = signedIn()
  if (!session) {
    draw(nobody())
    return
  }
  const socket = connect(session.token)
  let people: Walker[] = []
  let voice: WorldVoiceState | null = null
  let channels: { id: number; name: string }[] = []

  const isHere = () => voice?.call?.serverId === worldId
  const person = ({ id, name, x, y }: Walker) => {
    const heard = isHere() ? voice?.people.find((one) => one.id === id) : undefined
    return make(
      'div',
      {
        class: `walker${heard ? ' in-voice' : ''}${heard?.speaking ? ' speaking' : ''}`,
        style: `left:${x}%;top:${y}%`,
      },
      make('bdi', {}, name),
    )
  }
  const walk = (event: Event) => {
    const { clientX, clientY, currentTarget } = event as MouseEvent
    const box = (currentTarget as Element).getBoundingClientRect()
    const share = (value: number, whole: number) => Math.round((value / whole) * 100)
    socket.emit('world:walk', {
      worldId,
      x: share(clientX - box.left, box.width),
      y: share(clientY - box.top, box.height),
    })
  }
  const joinButton = ({ id, name }: { id: number; name: string }) => {
    const isIn = isHere() && voice?.call?.channelId === id
    const request = isIn ? { op: 'leave' } : { op: 'join', channelId: id, name }
    return make(
      'button',
      { class: isIn ? 'main' : '', onclick: () => tellApp({ type: 'voice', ...request }) },
      isIn ? say('خروج از ', 'Leave ') : say('گفتگو در ', 'Talk in '),
      make('bdi', {}, name),
    )
  }
  const render = () =>
    draw(
      make('div', { class: 'camp', onclick: walk }, ...people.map(person)),
      make(
        'div',
        { class: 'row' },
        ...channels.map(joinButton),
        isHere() &&
          make(
            'button',
            { onclick: () => tellApp({ type: 'voice', op: 'mute', on: !voice?.muted }) },
            voice?.muted ? say('باز کردن میکروفون', 'Unmute') : say('بستن میکروفون', 'Mute'),
          ),
      ),
    )

  const app = (globalThis as Page).__tavikApp
  if (app) {
    app.onVoice = (state) => {
      voice = state
      render()
    }
  }
  socket.on('connect', () => socket.emit('world:enter', { worldId }))
  socket.on('world:people', (told) => {
    if (told.worldId !== worldId) return
    people = told.people
    render()
  })
  render()
  tellApp({ type: 'voice', op: 'hello' })
  if (worldId > 0) {
    ask<ServerDetail>('GET', `/servers/${worldId}`).then(
      (server) => {
        channels = server.channels.filter(({ type }) => type === 'voice')
        render()
      },
      () => tellApp({ type: 'note', text: say('این سرور باز نشد', 'This server could not be opened') }),
    )
  }
})
