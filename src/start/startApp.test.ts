import { expect, it, vi } from 'vitest'
import type { SocketHandlers } from '@/core/service/socket'

const registered: SocketHandlers[] = []

vi.mock('expo-router', () => ({ router: { push: vi.fn() } }))
vi.mock('@/platform/device/frameTimes', () => ({ orderFrameTimes: vi.fn() }))
vi.mock('@/platform/keyboard/pressKeys', () => ({ pressByKeys: vi.fn() }))
vi.mock('@/platform/screen/leaving', () => ({ askBeforeLeaving: vi.fn() }))
vi.mock('@/platform/screen/strayClicks', () => ({ dropStrayClicks: vi.fn() }))
vi.mock('@/platform/screen/systemColor', () => ({ setRootColor: vi.fn() }))
vi.mock('@/core/service/socket', async (importActual) => ({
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
  const { useToast } = await import('@/ui/toast/toast')
  await useCall.getState().joinChannel({ id: 1, name: 'music', serverId: 2 })
  expect(useToast.getState().message).toBeTruthy()
  expect(useCall.getState().notice).toBeNull()
})
