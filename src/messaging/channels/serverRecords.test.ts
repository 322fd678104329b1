import { expect, it } from 'vitest'
import { ALL_PERMISSIONS } from '@/core/protocol'
import { readFoundServers, readServerDetail, readServers, readVoicePerson } from './serverRecords'

it('reads what can be read of a server', () => {
  const detail = readServerDetail({
    id: '5',
    name: 7,
    myRole: 'owner',
    roles: [{ id: 1, name: 'all', is_default: true }, { name: 'no id' }],
    channels: [{ id: 2, name: 'general', type: 'new kind' }, null],
  })
  expect(detail).toMatchObject({
    id: 5,
    name: '',
    unreadCount: 0,
    myPermissions: ALL_PERMISSIONS,
    sections: [],
  })
  expect(detail?.roles).toMatchObject([{ id: 1, position: 0, permissions: 0, isDefault: true }])
  expect(detail?.channels).toMatchObject([{ id: 2, type: 'text', sectionId: null, mutedUntil: null }])
})

it.each([readServers, readFoundServers])('drops rows that are no servers', (read) => {
  expect(read([{ id: 0 }, null, 'x', { id: 3 }])).toMatchObject([{ id: 3, name: '' }])
  expect(read('<html>')).toEqual([])
})

it.each([
  [{ username: 'ali' }, 'ali', 'ali'],
  [{ name: 'Ali' }, 'Ali', 'Ali'],
  [{}, '', ''],
])('gives a voice participant both names (%j)', (names, name, username) => {
  expect(readVoicePerson({ userId: 1, ...names })).toMatchObject({ name, username, muted: false })
})
