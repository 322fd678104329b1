import type { User } from '@/core/protocol'
import { hashPassword } from '../base/secrets'
import type { Service } from '../base/service'
import { nextId, type Account } from '../base/world'

type NewAccount = Partial<Omit<Account, 'user'>> & {
  user: Pick<User, 'username'> & Partial<User>
  password?: string
}

/** Adds an account with the usual settings. Without a password nobody can sign in to it. */
export function createAccount(service: Service, given: NewAccount): Account {
  const { password, user, ...rest } = given
  const account: Account = {
    kind: 'person',
    isAdmin: false,
    state: 'active',
    deleteAt: null,
    passwordHash: password === undefined ? '' : hashPassword(password),
    passwordVersion: 1,
    temporaryPasswordUntil: null,
    usernameChangedAt: null,
    joinedAt: service.clock.time(),
    lastSeen: null,
    twoFactor: null,
    twoFactorSetup: null,
    blocked: new Set(),
    nicknames: new Map(),
    deviceNotes: new Set(),
    abroad: null,
    contacts: [],
    contactSync: new Map(),
    isStaged: false,
    feedback: [],
    ...rest,
    user: {
      id: nextId(service.world),
      displayName: user.username,
      bio: null,
      avatar: null,
      banner: null,
      status: 'online',
      isVerified: false,
      phone: null,
      email: null,
      mustChangePassword: false,
      awaitingApproval: false,
      needsContact: false,
      contactDeadline: null,
      abroadStatus: null,
      findByPhone: 'everyone',
      callPrivacy: 'everyone',
      groupAddPrivacy: 'friends',
      phoneVisibility: 'friends',
      dmPrivacy: 'everyone',
      friendRequestPrivacy: 'everyone',
      readReceipts: true,
      pokes: true,
      contactJoinNotify: true,
      ...user,
    },
  }
  service.world.accounts.set(account.user.id, account)
  return account
}
