import {
  LIMITS,
  type Contact,
  type ContactItem,
  type ContactList,
  type ContactSyncAnswer,
} from '@/core/protocol'
import { canBeReached, findAccount, mobileOf, nameOf, shownPresence } from '../accounts/accounts'
import { Fields } from '../base/fields'
import { badRequest, Refusal, refuse } from '../base/refusal'
import type { Routes } from '../base/routes'
import type { Service } from '../base/service'
import { nextId, type Account, type SavedContact } from '../base/world'

const NAME_LENGTH = 64
const MOST_INVITES = 50

/** Saved numbers, phone-book sync and invitations. */
export function contactRoutes(service: Service): Routes {
  const changed = (me: Account) => service.live.tell([me.user.id], 'contacts:changed')
  const withContacts = (routes: Routes): Routes =>
    Object.fromEntries(
      Object.entries(routes).map(([name, handler]) => [
        name,
        (call) => (service.options.contacts ? handler(call) : refuseWord('contacts_off', 403)),
      ]),
    )

  return withContacts({
    'GET /contacts': ({ me }): ContactList => {
      const rows = me.contacts.map((saved) => contactOf(service, me, saved))
      const contacts = rows.filter((row) => row.userId !== null)
      return { contacts, notOnTavik: rows.length - contacts.length }
    },

    'POST /contacts': ({ me, body }) => {
      const phone = mobileOf(body.text('phone', 60)) ?? refuseWord('invalid_phone')
      const { firstName, lastName } = readNames(body)
      const known = me.contacts.find((contact) => contact.phone === phone)
      if (!known && me.contacts.length >= LIMITS.contacts) refuseWord('limit')
      const saved = known ?? save(service, me, { phone, firstName, lastName }, null)
      Object.assign(saved, { firstName, lastName, source: 'manual' })
      changed(me)
      return { contact: contactOf(service, me, saved) }
    },

    'PATCH /contacts/:id': ({ me, params, body }) => {
      Object.assign(ownContact(me, params.id('id')), readNames(body))
      changed(me)
    },

    'DELETE /contacts/:id': ({ me, params }) => {
      const removed = ownContact(me, params.id('id'))
      me.contacts = me.contacts.filter((contact) => contact !== removed)
      changed(me)
    },

    'DELETE /contacts': ({ me }) => {
      me.contacts = []
      for (const sync of me.contactSync.values()) Object.assign(sync, { on: false, digest: null })
      changed(me)
    },

    'GET /contacts/sync': ({ me, query }) => syncOf(me, query.text('device', 100)),

    'PUT /contacts/sync': ({ me, body }) => {
      const device = body.text('device', 100)
      const on = body.flag('on')
      me.contactSync.set(device, { on, digest: null })
      if (!on) forgetDevice(me, device)
      changed(me)
    },

    'POST /contacts/sync': ({ me, body }): ContactSyncAnswer => {
      const device = body.text('device', 100)
      const sync = syncOf(me, device)
      if (!sync.on) refuseWord('sync_off')
      const isFull = body.flag('full')
      if (!isFull && (sync.digest === null || body.raw('base') !== sync.digest)) refuseWord('full_needed')
      const items = body.list('items', LIMITS.contactsPerUpload).map(readItem)
      const removed = body.list('removed', LIMITS.contactsPerUpload)

      if (isFull) forgetDevice(me, device)
      else forgetDevice(me, device, removed)
      for (const item of items) save(service, me, item, device)
      const digest = body.text('digest', 100)
      me.contactSync.set(device, { on: true, digest })
      changed(me)
      const onTavik = items.flatMap(({ phone }, i) => {
        const account = reachableBy(service, me, phone)
        if (!account) return []
        return [{ i, userId: account.user.id, name: nameOf(account), avatar: account.user.avatar }]
      })
      return { onTavik, deferred: 0, retryAfterS: 0, digest }
    },

    'POST /invites': ({ me, body }) => {
      const phone = mobileOf(body.text('phone', 60))
      if (phone === null) refuse(400, 'contacts.err.invalidPhone', { code: 'invalid_phone' })
      if (phone === me.user.phone) refuse(400, 'contacts.err.ownNumber', { code: 'own_number' })
      const key = `invite:${me.user.id}`
      if (service.tries.count(key, Infinity) >= MOST_INVITES) {
        refuse(403, 'contacts.err.inviteLimit', { code: 'invite_limit' })
      }
      service.tries.add(key)
      service.world.invitedBy.set(phone, me.user.id)
    },
  })
}

/** Here the code word itself stands in `error`. */
function refuseWord(code: string, status = 400): never {
  throw new Refusal(status, { error: code, code })
}

function contactOf(service: Service, me: Account, saved: SavedContact): Contact {
  const { id, phone, firstName, lastName, source } = saved
  const account = reachableBy(service, me, phone)
  return {
    id,
    userId: account?.user.id ?? null,
    phone,
    firstName,
    lastName,
    ownName: account ? nameOf(account) : null,
    avatar: account?.user.avatar ?? null,
    ...(account ? shownPresence(service, account) : { isOnline: null, status: 'offline', lastSeen: null }),
    joinedAt: account?.joinedAt ?? null,
    source,
  }
}

/** The account behind a number, when its owner lets this user find it. */
function reachableBy(service: Service, me: Account, phone: string): Account | null {
  const account = findAccount(service.world, phone)
  if (!account || account === me || !canBeReached(account) || account.blocked.has(me.user.id)) return null
  const { findByPhone } = account.user
  if (findByPhone === 'everyone') return account
  const holdsMe = account.contacts.some((contact) => contact.phone === me.user.phone)
  return findByPhone === 'contacts' && holdsMe ? account : null
}

function save(service: Service, me: Account, item: ContactItem, device: string | null): SavedContact {
  const known = me.contacts.find((contact) => contact.phone === item.phone)
  if (known) {
    if (device !== null && !known.devices.includes(device)) known.devices.push(device)
    if (known.source === 'phone') Object.assign(known, item)
    return known
  }
  const saved: SavedContact = {
    id: nextId(service.world),
    ...item,
    source: device === null ? 'manual' : 'phone',
    devices: device === null ? [] : [device],
  }
  me.contacts.push(saved)
  return saved
}

/** Takes numbers, or all, out of a device's book; those that nothing else holds go. */
function forgetDevice(me: Account, device: string, phones?: unknown[]): void {
  for (const contact of me.contacts) {
    if (phones && !phones.includes(contact.phone)) continue
    contact.devices = contact.devices.filter((other) => other !== device)
  }
  me.contacts = me.contacts.filter((contact) => contact.source === 'manual' || contact.devices.length > 0)
}

/** Sync is on until the user turns it off, and from then on known for each device that asked. */
function syncOf(me: Account, device: string): { on: boolean; digest: string | null } {
  const sync = me.contactSync.get(device) ?? { on: true, digest: null }
  me.contactSync.set(device, sync)
  return sync
}

function ownContact(me: Account, id: number): SavedContact {
  return me.contacts.find((contact) => contact.id === id) ?? refuse(404, 'error.notFound')
}

function readNames(body: Fields): { firstName: string; lastName: string } {
  const cut = (name: string) => [...(body.optionalText(name)?.trim() ?? '')].slice(0, NAME_LENGTH).join('')
  const names = { firstName: cut('firstName'), lastName: cut('lastName') }
  return names.firstName || names.lastName ? names : refuseWord('name_required')
}

function readItem(value: unknown): ContactItem {
  const item = new Fields(value)
  const phone = mobileOf(item.text('phone', 60)) ?? badRequest()
  return { phone, firstName: item.text('firstName', 200), lastName: item.text('lastName', 200) }
}
