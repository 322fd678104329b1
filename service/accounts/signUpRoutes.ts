/*
 * Creates accounts and answers whether a username is free. Registering first runs through its
 * checks and only then changes anything: it creates the account, counts the place, drops the
 * ticket, opens the first chats and tells those who hold the number. It ends in `signIn`, so the
 * new user leaves with a session. The phone number comes from a signup ticket, never from the
 * request itself.
 */
import { LIMITS, type Session } from '@/core/protocol'
import { Refusal, refuse, refuseCode } from '../base/refusal'
import type { OpenRoutes } from '../base/routes'
import type { Service } from '../base/service'
import type { Account } from '../base/world'
import { savedChatOf } from '../chats/chatRoutes'
import { readAbroadRequest, requestAbroad } from './abroad'
import { checkBirthDate, checkPassword, checkUsername } from './accountRules'
import { accountByUsername, findAccount, holdersOf } from './accounts'
import { createAccount } from './newAccounts'
import { officialChatOf } from './officialChat'
import { signIn } from './signIn'
import { maySignUp } from './signInRoutes'

/** Making an account: with a confirmed number, from abroad, or with a name and password alone. */
export function signUpRoutes(service: Service): OpenRoutes {
  return {
    'GET /auth/username-available': ({ query }) => {
      const username = query.text('u', 200)
      try {
        // `checkUsername` throws for a name that breaks the rules. Here that refusal becomes a
        // normal answer with its code, while other errors go on up.
        checkUsername(username)
      } catch (error) {
        if (error instanceof Refusal) return { available: false, code: error.body.code }
        throw error
      }
      return { available: accountByUsername(service.world, username) === null }
    },

    'POST /auth/register': (visit): Session => {
      const { body } = visit
      const username = body.text('username', 200)
      const password = body.text('password', 1000)
      // A display name of spaces alone is trimmed to nothing and gives way to the username.
      const displayName = body.optionalText('displayName', 500)?.trim() || username
      checkUsername(username)
      checkPassword(password, username)
      // Spreading counts code points, so an emoji stored as two UTF-16 units counts as one.
      if ([...displayName].length > LIMITS.displayName) refuse(400, 'auth.err.nameLong')
      if (body.has('birthDate')) checkBirthDate(body.text('birthDate', 20), service.clock.now())

      const ticket = body.optionalText('signupTicket', 100)
      const phone = ticket === null ? null : phoneOfTicket(service, ticket)
      const abroad = body.raw('abroad') === true ? readAbroadRequest(body, 'abroadNote', 'abroadEmail') : null
      // A request from abroad needs neither a number nor an open place.
      if (!phone && !abroad && service.options.phoneSignupRequired) refuseCode('phone_required')
      if (!abroad && !maySignUp(service, phone)) refuseCode('invite_required')
      // The last check before anything is stored. A refusal up to here leaves the ticket usable
      // and the places uncounted.
      if (accountByUsername(service.world, username)) refuseCode('username_taken')

      const account = createAccount(service, { user: { username, displayName, phone }, password })
      const { signup } = service.options
      // An invited number takes no open place: with 3 remaining it stays 3, while an uninvited one
      // makes it 2.
      if (signup && !service.world.invitedBy.has(phone ?? '')) signup.remaining -= 1
      if (ticket !== null) service.tickets.drop(ticket)
      officialChatOf(service, account)
      savedChatOf(service, account)
      if (abroad) requestAbroad(service, account, abroad)
      tellHolders(service, account)
      return signIn(service, account, visit, { method: 'password', confirmed: true })
    },
  }
}

/** Tells those who hold the number of a new account, by the name they gave it. */
export function tellHolders(service: Service, account: Account): void {
  for (const holder of holdersOf(service.world, account.user.phone)) {
    const contact = holder.contacts.find(({ phone }) => phone === account.user.phone)
    // Holders who turned this notice off are passed over.
    if (!contact || !holder.user.contactJoinNotify) continue
    service.live.tell([holder.user.id], 'contact:joined', {
      name: `${contact.firstName} ${contact.lastName}`.trim(),
    })
  }
}

function phoneOfTicket(service: Service, ticket: string): string {
  // The number is looked up again, since an account may have taken it after the ticket was made.
  const phone = service.tickets.read('signup', ticket, 'signup_expired').phone ?? refuseCode('signup_expired')
  return findAccount(service.world, phone) ? refuseCode('phone_taken') : phone
}
