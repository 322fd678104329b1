import { beforeEach, expect, test, vi } from 'vitest'

const phone = vi.hoisted(() => ({ now: 0, lacks: new Set<string>(), played: [] as string[] }))
vi.mock('@/platform/device/monotonic', () => ({ monotonicNow: () => phone.now }))
vi.mock('@/platform/device/vibrator', () => ({
  vibrator: {
    perform: async (effect: string) => {
      phone.played.push(effect)
      return !phone.lacks.has(effect)
    },
  },
}))

async function feel(...kinds: string[]): Promise<string[]> {
  const { haptic } = await import('./haptics')
  phone.played = []
  for (const kind of kinds) haptic(kind as 'tap')
  await new Promise((resolve) => setTimeout(resolve))
  return phone.played
}

beforeEach(() => {
  vi.resetModules()
  phone.lacks.clear()
  phone.now = 0
})

test('repeats of one kind within 30 ms are dropped, other kinds are not', async () => {
  expect(await feel('select', 'select', 'tick')).toEqual(['SEGMENT_TICK', 'CLOCK_TICK'])
  phone.now = 29
  expect(await feel('select')).toEqual([])
  phone.now = 30
  expect(await feel('select')).toEqual(['SEGMENT_TICK'])
})

test('an effect that the phone lacks is tried once, the last of a plan always', async () => {
  phone.lacks = new Set(['SEGMENT_TICK', 'CLOCK_TICK'])
  expect(await feel('select')).toEqual(['SEGMENT_TICK', 'CLOCK_TICK'])
  phone.now = 100
  expect(await feel('select')).toEqual(['CLOCK_TICK'])
})

test('an unknown kind is felt by nobody', async () => expect(await feel('purr')).toEqual([]))
