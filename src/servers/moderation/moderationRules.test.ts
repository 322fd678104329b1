import { expect, test } from 'vitest'
import { P, type ServerDetail, type ServerRole } from '@/core/protocol'
import { canGiveRole, modActionsFor, roleChoices } from './moderationRules'

const ME = 1
const OWNER = 9
const role = (id: number, position: number, more: Partial<ServerRole> = {}) =>
  ({ id, position, permissions: 0, isDefault: false, managed: false, botId: null, ...more }) as ServerRole

const roles = [
  role(1, 0, { isDefault: true }),
  role(2, 1),
  role(3, 2, { permissions: P.BAN_MEMBERS }),
  role(4, 3),
  role(5, 4, { permissions: P.ADMINISTRATOR }),
  role(6, 1, { managed: true }),
]
const rights = P.MANAGE_ROLES | P.MODERATE_MEMBERS | P.MUTE_MEMBERS
const detail = { ownerId: OWNER, myPermissions: rights, myRoleIds: [4], roles } as unknown as ServerDetail

test('a role is given from above, and only with rights that one has', () => {
  const editable = (server: ServerDetail, myId: number) =>
    roles.filter((one) => canGiveRole(server, myId, one)).map(({ id }) => id)
  expect(editable(detail, ME)).toEqual([2])
  expect(editable({ ...detail, myPermissions: rights | P.BAN_MEMBERS }, ME)).toEqual([2, 3])
  expect(editable({ ...detail, myPermissions: P.ADMINISTRATOR }, OWNER)).toEqual([2, 3, 4, 5])
  expect(editable({ ...detail, myTopPosition: 1 }, ME)).toEqual([])
  expect(roleChoices(detail, ME, [3]).map(({ role: { id }, has }) => [id, has])).toEqual([
    [5, false],
    [4, false],
    [3, true],
    [2, false],
  ])
})

test.each([
  ['a member below', { userId: 2, roles: [2] }, true, true],
  ['a member at the same height', { userId: 2, roles: [4] }, false, true],
  ['an administrator', { userId: 2, roles: [5] }, false, true],
  ['a bot', { userId: 2, roles: [], isBot: true }, false, true],
  ['the owner', { userId: OWNER, roles: [] }, false, false],
  ['oneself', { userId: ME, roles: [] }, false, true],
])('a moderator and %s', (_, member, timeout, voiceMute) => {
  expect(modActionsFor(detail, ME, member)).toEqual({ timeout, voiceMute, voiceDeafen: false })
})
