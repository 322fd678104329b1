import { expect, it, vi } from 'vitest'
import type { SocketHandlers } from '@/core/socket'

const registered: SocketHandlers[] = []

vi.mock('expo-router', () => ({ router: { push: vi.fn() } }))
vi.mock('@/platform/frameTimes', () => ({ orderFrameTimes: vi.fn() }))
vi.mock('@/platform/strayClicks', () => ({ dropStrayClicks: vi.fn() }))
vi.mock('@/platform/systemColor', () => ({ setRootColor: vi.fn() }))
vi.mock('@/platform/tavikAudio', () => ({ TavikAudio: {} }))
vi.mock('@/core/socket', async (importActual) => ({
  ...(await importActual<object>()),
  registerSocketHandlers: (handlers: SocketHandlers) => registered.push(handlers),
}))

await import('./startApp')

it('hands socket events to the stores in their fixed order', () => {
  const order = [
    'badges:changed',
    'shop:worn',
    'server:removed',
    'session:revoked',
    'message:new',
    'call:poked',
    'channel:pin',
    'server:timeout',
    'contact:joined',
    'message:new',
  ]
  const heard = registered.flatMap((handlers) =>
    Object.keys(handlers).filter((event) => order.includes(event)),
  )
  expect(heard).toEqual(order)
})

it('shows each call notice once', async () => {
  const { useCall } = await import('@/calls/callStore')
  const { useToast } = await import('@/ui/toast')
  await useCall.getState().joinChannel({ id: 1, name: 'music', serverId: 2 })
  expect(useToast.getState().message).toBeTruthy()
  expect(useCall.getState().notice).toBeNull()
})
