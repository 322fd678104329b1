import { beforeEach, describe, expect, it } from 'vitest'
import { useLangStore } from '@/i18n/langState'
import { textTables } from '@/i18n/textTables'
import { ALL, can, canIn, composerRights, myPerms, outranksMember, P, topOf } from './permissionRules'

const server = (more = {}) => ({ myRole: 'member' as const, ownerId: 1, ...more })
const text = { type: 'text' as const }
const announce = { type: 'announce' as const }

beforeEach(() => useLangStore.setState({ lang: 'en' }))

describe('rights', () => {
  it.each([
    [null, 0],
    [server({ myPermissions: 0 }), 0],
    [server({ myPermissions: P.ADMINISTRATOR }), ALL],
    [server({ myRole: 'admin' }), ALL],
    [server(), 33825],
  ])('%j', (record, bits) => expect(myPerms(record)).toBe(bits))

  it('ask for every bit', () => {
    expect(can(server(), P.CONNECT | P.SEND_MESSAGES)).toBe(true)
    expect(can(server(), P.CONNECT | P.MANAGE_MESSAGES)).toBe(false)
  })

  it('of a channel replace those of the server', () => {
    const own = { ...text, myPermissions: P.SEND_MESSAGES }
    expect(canIn(server({ myPermissions: 0 }), own, P.SEND_MESSAGES)).toBe(true)
    expect(canIn(server({ myPermissions: P.ADMINISTRATOR }), own, P.MANAGE_MESSAGES)).toBe(false)
  })
})

describe('the composer', () => {
  const until = new Date(Date.now() + 60_000).toISOString()
  const locked = (key: 'channel.announceLocked' | 'channel.noSendPerm') => textTables[key].en

  it.each([
    [server({ myPermissions: P.SEND_MESSAGES }), text, { canSend: true, canAttach: false, lockedText: null }],
    [server(), announce, { canSend: false, canAttach: false, lockedText: locked('channel.announceLocked') }],
    [
      server({ myPermissions: 0 }),
      announce,
      { canSend: false, canAttach: false, lockedText: locked('channel.noSendPerm') },
    ],
    [null, 'text' as const, { canSend: false, canAttach: false, lockedText: locked('channel.noSendPerm') }],
  ])('%#', (record, channel, rights) => expect(composerRights(record, channel)).toEqual(rights))

  it('tells until when a time-out lasts', () => {
    const { lockedText } = composerRights(server({ myPermissions: 0, timeoutUntil: until }), announce)
    expect(lockedText).toMatch(/\d\d:\d\d/)
  })
})

describe('rank', () => {
  const roles = [
    { id: 1, position: 3 },
    { id: 2, position: 7 },
  ]
  const mine = server({ roles, myRoleIds: [2] })

  it('is the highest role held', () => {
    expect(topOf(roles, [1, 2, 9])).toBe(7)
    expect(topOf(roles, null)).toBe(0)
  })

  it.each([
    ['a lower one', mine, 5, { userId: 6, roles: [1] }, true],
    ['an equal one', mine, 5, { userId: 6, roles: [2] }, false],
    ['the owner', mine, 5, { userId: 1, roles: [] }, false],
    ['by the owner', server(), 1, { userId: 6, roles: [2] }, true],
    ['oneself', server(), 1, { userId: 1, roles: [] }, false],
  ])('against %s', (_, record, myId, member, outranks) => {
    expect(outranksMember(record, myId, member)).toBe(outranks)
  })
})
