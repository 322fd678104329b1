import { expect, it, vi } from 'vitest'
import type { CallCore } from '@/calls/callCore'
import { emptyCallState } from '@/calls/callState'
import type { PictureEngine } from '@/calls/engine/engineTypes'

const phone = vi.hoisted(() => ({ isActive: true, listeners: new Set<(active: boolean) => void>() }))
vi.mock('@/platform/device/foreground', () => ({
  foreground: {
    isActive: () => phone.isActive,
    listen(listener: (active: boolean) => void) {
      phone.listeners.add(listener)
      return () => phone.listeners.delete(listener)
    },
  },
}))
vi.mock('@/platform/otherApps/askPermissions', () => ({ askCamera: async () => true }))

const { createCamera } = await import('./callCamera')

function show(isActive: boolean): void {
  phone.isActive = isActive
  for (const listener of [...phone.listeners]) listener(isActive)
}
const settle = () => new Promise((resolve) => setTimeout(resolve))

it('opens no camera while the app is away, and pauses one that opened behind its back', async () => {
  let state = { ...emptyCallState, call: { scope: 'conv', id: 7 }, camOn: true }
  const lk = {
    setCamera: vi.fn(async () => {
      show(false)
      return { facing: 'front', aspect: 1 }
    }),
    pauseCamera: vi.fn(async () => {}),
  }
  const core = {
    get: () => state,
    set: (patch: object) => (state = { ...state, ...patch }),
    seat: 's',
    engine: { lk: lk as Partial<PictureEngine> },
  }
  const camera = createCamera(core as unknown as CallCore)
  show(false)
  camera.engineMoved()
  await settle()
  expect(lk.setCamera).not.toHaveBeenCalled()
  show(true)
  await settle()
  expect(state.camOn).toBe(true)
  expect(lk.pauseCamera).toHaveBeenCalledExactlyOnceWith(true)
})
