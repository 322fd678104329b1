/*
 * Creates the named accounts that the rest of the seed talks about, then a row of accounts each
 * stopped in some special state. Both groups go through `createAccount` with the same password and
 * with times counted back from one reading of the clock. Only the first group and the official
 * account are returned, so the writers of chats and servers can't reach the others through
 * `People`.
 */
import { createAccount } from '../accounts/newAccounts'
import { DAY, HOUR, isoOf, MINUTE, timeOf } from '../base/clock'
import type { Service } from '../base/service'
import type { Account } from '../base/world'
import { portrait } from './media'

export const PASSWORD = 'baran2025'

export interface People {
  sara: Account
  omid: Account
  mina: Account
  reza: Account
  emma: Account
  liam: Account
  official: Account
}

/** The people of the demo world; a second group shows every gate and way back. */
export function seedPeople(service: Service): People {
  // Read once, so that all ages and deadlines below are measured from the same moment.
  const now = service.clock.now()
  const ago = (ms: number) => timeOf(now - ms)
  // `picture` is compared with null because 0 is a real picture number, the one sara has.
  const person = (
    username: string,
    displayName: string,
    phone: string,
    bio: string | null,
    lastSeenMs = 10 * MINUTE,
    picture: number | null = null,
  ): Account =>
    createAccount(service, {
      user: {
        username,
        displayName,
        phone,
        bio,
        avatar: picture === null ? null : portrait(service, picture),
      },
      password: PASSWORD,
      joinedAt: ago(400 * DAY),
      lastSeen: ago(lastSeenMs),
    })

  // Its kind is `system` and it gets no password, so the greeting in seed.ts, which looks for
  // persons, passes it over.
  const official = createAccount(service, {
    kind: 'system',
    user: { username: 'tavik_official', displayName: 'تاویک', isVerified: true },
  })
  const sara = person('sara', 'سارا محمدی', '+989121110001', 'طراح محصول؛ عاشق کوه و قهوه ☕️', 10 * MINUTE, 0)
  const omid = person('omid', 'امید کریمی', '+989121110002', 'برنامه\u200cنویس، گاهی نوازنده', 4 * MINUTE)
  const mina = person('mina', 'مینا راد', '+989121110003', 'عکاس خیابان\u200cهای تهران', 2 * HOUR, 5)
  const reza = person('reza', 'رضا نوری', '+989121110004', null, DAY)
  const emma = person('emma', 'Emma Clarke', '+989121110005', 'Learning Persian, one word a day', HOUR, 6)
  const liam = person('liam', 'Liam Ferreira', '+989121110006', 'Board games and bad puns', 5 * HOUR)
  // Set afterwards, as `person` has no parameter for these two.
  mina.isAdmin = true
  emma.user.email = 'emma@example.com'

  // `rest` is spread last, so a caller may replace the password or the joining time as well as add
  // a state.
  const held = (
    username: string,
    displayName: string,
    user: Partial<Account['user']>,
    rest: Partial<Account> = {},
  ) =>
    createAccount(service, {
      user: { username, displayName, ...user },
      password: PASSWORD,
      joinedAt: ago(90 * DAY),
      ...rest,
    })
  const secret = 'JBSWY3DPEHPK3PXPJBSWY3DPEHPK3PXP'
  const recoveryCodes = ['baran-sabz2', 'khane-abrha']
  const note = 'آلمان، دانشجو هستم و شماره\u200cی ایران ندارم'
  const email = 'dara@example.com'
  // The address stands both here and on the user below; change them together.
  const abroad: Account['abroad'] = {
    status: 'pending',
    email,
    canReply: true,
    messages: [{ id: 1, from: 'applicant', kind: 'message', body: note }],
  }
  held('parisa', 'پریسا امینی', { phone: '+989121110011' }, { twoFactor: { secret, recoveryCodes } })
  held(
    'kaveh',
    'کاوه شریفی',
    { phone: '+989121110012', mustChangePassword: true },
    { temporaryPasswordUntil: timeOf(now + 30 * DAY) },
  )
  held('nika', 'نیکا صدر', { needsContact: true })
  held('dara', 'دارا یوسفی', { awaitingApproval: true, abroadStatus: 'pending', email }, { abroad })
  // This deadline is written with `isoOf`, while the ones on the account itself use `timeOf`.
  held('yalda', 'یلدا فرهادی', { contactDeadline: isoOf(now + 3 * DAY) })
  held('arash', 'آرش بهرامی', { phone: '+989121110015' }, { state: 'disabled' })
  held(
    'shirin',
    'شیرین طاهری',
    { phone: '+989121110016' },
    { state: 'deleting', deleteAt: timeOf(now + 9 * DAY) },
  )
  return { sara, omid, mina, reza, emma, liam, official }
}
