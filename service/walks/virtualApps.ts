import { afterAll, vi } from 'vitest'
import { chanceFrom } from '@/core/testChance'
import type { Secrets } from '@/platform/types'
import type { Service } from '../base/service'
import { startApp, type TestApp } from '../testApp'
import { testNetwork } from './testNetwork'

export const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms)

/** Of one device: apps that share them are windows of one browser, and follow each other from account to account. */
function deviceSecrets(): Secrets {
  const values = new Map<string, string>()
  return {
    get: async (name) => values.get(name) ?? null,
    set: async (name, value) => void values.set(name, value),
    remove: async (name) => void values.delete(name),
    listen: () => () => {},
  }
}

/** Lets time pass until the step is over. */
async function done<T>(step: Promise<T>): Promise<T> {
  let isOver = false
  const end = () => (isOver = true)
  step.then(end, end)
  while (!isOver) await pass(10)
  return step
}

/** Apps of these users, and a service, in a time of their own. */
export async function virtualApps(users: string[], fill: (service: Service) => void) {
  vi.useFakeTimers()
  const network = testNetwork(fill)
  vi.stubGlobal('fetch', network.fetch)
  vi.doMock('socket.io-client', () => ({ io: network.io }))
  afterAll(() => {
    vi.restoreAllMocks()
    vi.unstubAllGlobals()
    vi.useRealTimers()
  })
  const secrets = new Map(users.map((name) => [name, deviceSecrets()]))
  const start = (name: string) => {
    vi.doMock('@/platform/storage/secrets', () => ({ secrets: secrets.get(name) }))
    return done(startApp(name, { url: `http://${name}.test`, control: network.control }))
  }
  const apps: TestApp[] = []
  for (const name of users) {
    network.line(name)
    apps.push(await start(name))
  }

  return {
    ...network,
    apps,

    /** The system ends the app, and the user opens it again. */
    async restart(app: TestApp): Promise<TestApp> {
      app.kill()
      const again = await start(app.name)
      apps[apps.indexOf(app)] = again
      return again
    },

    /** The service as it was at the start, everybody signed in anew, and chance as the seed has it. */
    async begin(seed: number) {
      for (const app of apps) app.kill()
      // What they still asked is answered before its sessions go.
      await pass(60_000)
      network.control.reset()
      for (const { name, chat } of apps) {
        Object.assign(network.line(name), { slowMs: 0, isDown: false })
        await done(chat().completeSignIn(network.control.signIn({ user: name })))
      }
      await pass(5000)
      vi.setSystemTime('2025-01-01')
      const chance = chanceFrom(seed)
      vi.spyOn(Math, 'random').mockImplementation(chance.random)
      return chance
    },
  }
}
