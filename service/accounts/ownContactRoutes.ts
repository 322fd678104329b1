import type { AbroadThread, ContactFields, ContactState } from '@/core/protocol'
import { refuse, refuseCode } from '../base/refusal'
import type { Call, Routes } from '../base/routes'
import type { Service } from '../base/service'
import type { Account } from '../base/world'
import { readAbroadRequest, readEmail, requestAbroad, threadOf } from './abroad'
import { checkCurrentPassword } from './accountRoutes'
import { findAccount, mobileOf } from './accounts'
import { addPhone, checkCode } from './signInRoutes'
import { tellHolders } from './signUpRoutes'

/** The account's own number, and the request to do without one. */
export function ownContactRoutes(service: Service): Routes {
  const freshForS = (call: Call) => Math.ceil((call.session.newPasswordUntil - service.clock.now()) / 1000)

  return {
    'GET /auth/contact': (call): ContactState => ({
      ...contactFields(call.me),
      freshForS: Math.max(0, freshForS(call)),
      channels: { phone: service.options.sms },
    }),

    'POST /auth/contact/start': (call) => {
      const { me, body } = call
      body.oneOf('kind', ['phone'])
      const phone = mobileOf(body.text('value', 60)) ?? refuseCode('invalid_phone')
      if (body.has('currentPassword')) checkCurrentPassword(service, call)
      else if (freshForS(call) <= 0) refuseCode('reauth_required')
      if (me.user.phone === phone) refuseCode('contact_same')
      if (findAccount(service.world, phone)) refuseCode('contact_taken')
      if (!service.options.sms) refuseCode('no_channel')
      return service.codes.make({ purpose: 'contact', via: 'sms', phone, userId: me.user.id }).challenge
    },

    'POST /auth/contact/verify': (call): ContactFields => {
      const { phone, userId } = checkCode(service, 'contact', call)
      if (phone === null || userId !== call.me.user.id) refuseCode('otp_unknown')
      if (findAccount(service.world, phone)) refuseCode('contact_taken')
      addPhone(service, call.me, phone)
      tellHolders(service, call.me)
      return contactFields(call.me)
    },

    'POST /auth/abroad': ({ me, body }): ContactFields => {
      if (me.user.phone) refuseCode('has_phone')
      requestAbroad(service, me, readAbroadRequest(body, 'note', 'email'))
      return contactFields(me)
    },

    'GET /auth/abroad/thread': ({ me }): AbroadThread => threadOf(me),

    'POST /auth/abroad/reply': ({ me, body }): AbroadThread => {
      const thread = threadOf(me)
      const text = body.text('text', 4000).trim()
      if (!thread.canReply || text === '') refuse(400, 'auth.err.badRequest')
      thread.messages.push({ id: thread.messages.length + 1, from: 'applicant', kind: 'message', body: text })
      return thread
    },

    'POST /auth/abroad/email': ({ me, body }): AbroadThread => {
      const thread = threadOf(me)
      thread.email = readEmail(body, 'email')
      me.user.email = thread.email
      return thread
    },
  }
}

function contactFields({ user }: Account): ContactFields {
  const { phone, email, needsContact, awaitingApproval, abroadStatus, contactDeadline } = user
  return { phone, email, needsContact, awaitingApproval, abroadStatus, contactDeadline }
}
