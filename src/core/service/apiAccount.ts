import type {
  AbroadThread,
  AuthOptions,
  Challenge,
  CodeChannel,
  ContactFields,
  ContactState,
  Device,
  LoginChallenge,
  RecoveryCodes,
  RemovalState,
  Session,
  SignupTicket,
  TwoFactor,
  TwoFactorSetup,
  User,
  UsernameState,
} from '@/core/protocol'
import { encodePart } from '@/core/textCut'
import { done, record } from './apiAnswers'

export type SecondFactor = { code: string } | { recoveryCode: string }

export interface Registration {
  username: string
  password: string
  displayName?: string
  /** "2013-12-17" */
  birthDate?: string
  signupTicket?: string
  abroad?: true
  abroadNote?: string
  abroadEmail?: string
}

export type ProfileChange = Partial<
  Pick<
    User,
    | 'displayName'
    | 'bio'
    | 'status'
    | 'readReceipts'
    | 'dmPrivacy'
    | 'callPrivacy'
    | 'groupAddPrivacy'
    | 'friendRequestPrivacy'
    | 'phoneVisibility'
    | 'pokes'
    | 'findByPhone'
    | 'contactJoinNotify'
  >
> & { currentPassword?: string; newPassword?: string }

type ChallengeId = Challenge['challengeId']

export const accountApi = {
  login: (identifier: string, password: string) =>
    record<Session>('POST', '/auth/login', { identifier, password }),
  authOptions: () => record<Partial<AuthOptions>>('GET', '/auth/options'),
  codeStart: (identifier: string, via?: CodeChannel) =>
    record<LoginChallenge>('POST', '/auth/login/code', { identifier, via: via || undefined }),
  codeVerify: (challengeId: ChallengeId, code: string) =>
    record<Session>('POST', '/auth/login/code/verify', { challengeId, code }),
  phoneStart: (phone: string) => record<Challenge>('POST', '/auth/phone/start', { phone }),
  phoneVerify: (challengeId: ChallengeId, code: string) =>
    record<Session | SignupTicket>('POST', '/auth/phone/verify', { challengeId, code }),
  phoneLink: (signupTicket: string, identifier: string, password: string) =>
    record<Session>('POST', '/auth/phone/link', { signupTicket, identifier, password }),
  register: (body: Registration) => record<Session>('POST', '/auth/register', body),
  /** `code` names the broken rule. */
  usernameAvailable: (username: string) =>
    record<{ available: boolean; code?: string }>(
      'GET',
      `/auth/username-available?u=${encodePart(username)}`,
    ),
  twoFactorLogin: (ticket: string, factor: SecondFactor) =>
    record<Session>('POST', '/auth/2fa/login', { ticket, ...factor }),
  comeBack: (kind: 'reactivate' | 'restore', ticket: string) =>
    record<Session>('POST', `/auth/account/${kind}`, { ticket }),

  me: () => record<User & { passwordWithoutCurrentS?: number }>('GET', '/auth/me'),
  usernameState: () => record<UsernameState>('GET', '/auth/username'),
  changeUsername: (username: string, currentPassword?: string) =>
    record<{ user: Pick<User, 'id' | 'username'>; token?: string }>(
      'POST',
      '/auth/username',
      { username, currentPassword: currentPassword || undefined },
      { changesToken: true },
    ),
  /** `userId`: whose, when it may not be in front any more. */
  updateProfile: (body: ProfileChange, userId?: number) =>
    record<Partial<User>>('PUT', '/auth/profile', body, { userId, changesToken: Boolean(body.newPassword) }),
  sessions: () => record<{ sessions: Device[] }>('GET', '/auth/sessions'),
  endSession: (sessionId: Device['id']) => done('DELETE', `/auth/sessions/${sessionId}`),
  twoFactorStatus: () => record<TwoFactor>('GET', '/auth/2fa'),
  twoFactorSetup: (currentPassword?: string) =>
    record<TwoFactorSetup>('POST', '/auth/2fa/setup', { currentPassword: currentPassword || undefined }),
  twoFactorEnable: (code: string) => record<RecoveryCodes>('POST', '/auth/2fa/enable', { code }),
  twoFactorDisable: (currentPassword: string, factor: SecondFactor) =>
    record<TwoFactor>('POST', '/auth/2fa/disable', { currentPassword, ...factor }),
  twoFactorRecoveryCodes: (code: string) =>
    record<RecoveryCodes>('POST', '/auth/2fa/recovery-codes', { code }),
  contactState: () => record<ContactState>('GET', '/auth/contact'),
  contactStart: (phone: string, currentPassword?: string) =>
    record<Challenge>('POST', '/auth/contact/start', {
      kind: 'phone',
      value: phone,
      currentPassword: currentPassword || undefined,
    }),
  contactVerify: (challengeId: ChallengeId, code: string) =>
    record<ContactFields>('POST', '/auth/contact/verify', { challengeId, code }),
  abroadRequest: (note: string, email?: string) =>
    record<ContactFields>('POST', '/auth/abroad', { note, email: email || undefined }),
  abroadThread: () => record<AbroadThread>('GET', '/auth/abroad/thread'),
  abroadReply: (text: string) => record<AbroadThread>('POST', '/auth/abroad/reply', { text }),
  abroadSetEmail: (email: string) => record<AbroadThread>('POST', '/auth/abroad/email', { email }),
  accountRemovalInfo: () => record<Partial<RemovalState>>('GET', '/auth/account/removal'),
  disableAccount: (currentPassword: string) => done('POST', '/auth/account/disable', { currentPassword }),
  deleteAccount: (currentPassword: string, confirmUsername: string) =>
    done('POST', '/auth/account/delete', { currentPassword, confirmUsername }),
  removeBanner: () => done('DELETE', '/upload/banner'),
}
