import assert from 'node:assert/strict'
import { pause } from '@/core/pause'
import type * as Screens from '@/start/screens'
import type { PhoneTest } from './harness'
import { channelsOf, chatsOf, routerOf, signIn } from './steps'

/** So long a screen gets to break: measures and news reach it late. */
const SETTLE_MS = 300

export const tests: PhoneTest[] = [
  {
    name: 'every screen opens',
    async run(context) {
      const phone = await signIn(context, 'sara')
      const chat = chatsOf(phone).conversations[0]!.id
      const server = channelsOf(phone).servers[0]!.id
      await channelsOf(phone).loadServer(server)
      const channel = channelsOf(phone).details[server]!.channels[0]!.id
      const ids: Record<string, number> = {
        'chat/[id]': chat,
        'chat-info/[id]': chat,
        'channel/[id]': channel,
      }
      const { openScreens } = phone.module<typeof Screens>('src/start/screens.ts')
      for (const [name] of openScreens.slice(1)) {
        const params = { id: ids[name] ?? server, serverId: server }
        routerOf(phone).push({ pathname: `/${name}`, params } as never)
        await pause(SETTLE_MS)
        assert.deepEqual(phone.errors, [], name)
        routerOf(phone).dismissAll()
      }
    },
  },
]
