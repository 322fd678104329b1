import { expect, it } from 'vitest'
import type { ServerDetail } from '@/core/protocol'
import { channelFacts } from './useChannelFacts'

const server = (...ids: number[]) => {
  const channels = ids.map((id) => ({ id, name: `c${id}`, type: 'text' }))
  return { 1: { id: 1, channels, roles: [] } as unknown as ServerDetail }
}

it('waits for a channel that a server as it was before a reconnect does not have', () => {
  const pastDetails = server(10)
  expect(channelFacts({ details: {}, pastDetails }, 1, 10)?.name).toBe('c10')
  expect(channelFacts({ details: {}, pastDetails }, 1, 11)).toBeUndefined()
  expect(channelFacts({ details: server(10, 11), pastDetails }, 1, 11)?.name).toBe('c11')
  expect(channelFacts({ details: server(10), pastDetails }, 1, 11)).toBeNull()
})
