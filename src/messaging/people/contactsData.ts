import { create } from 'zustand'
import type { Contact } from '@/core/protocol'
import { ApiError } from '@/core/service/apiError'
import { gateOf } from '@/core/session/accountGate'
import { useChat } from '@/messaging/chats/chatStore'
import type { PhoneBookPermission } from '@/platform/types'
import type { PhoneBookEntry, PhoneKey } from './phoneBookRules'

export interface ContactsState {
  /** false once the service said that it offers no contacts. */
  available: boolean
  /** The rows came in this session. */
  loaded: boolean
  /** The last try to load them came to nothing. */
  loadFailed: boolean
  rows: Contact[]
  /** How many numbers the service holds that have no account. */
  notOnTavik: number
  /** As last read on this device, once the service has been asked for the people in it. */
  book: PhoneBookEntry[]
  matchedKeys: Record<PhoneKey, number>
  /** Numbers of contacts removed on this device. */
  hiddenKeys: Record<PhoneKey, true>
  /** By user. */
  nicknames: Record<number, string>
  savedNames: Record<number, string>
  ownNames: Record<number, string | null>
  permission: PhoneBookPermission
  /** The introduction was accepted. */
  consented: boolean
  /** The service's switch for this device. */
  syncOn: boolean
  syncing: boolean
  /** Epoch ms of the last sync of this session. */
  lastSyncAt: number
}

export const noContacts: ContactsState = {
  available: true,
  loaded: false,
  loadFailed: false,
  rows: [],
  notOnTavik: 0,
  book: [],
  matchedKeys: {},
  hiddenKeys: {},
  nicknames: {},
  savedNames: {},
  ownNames: {},
  permission: 'undetermined',
  consented: false,
  syncOn: true,
  syncing: false,
  lastSyncAt: 0,
}

/** The contacts store before its actions are in it: they need it themselves. */
export const contactsData = create<ContactsState>()(() => noContacts)

/** 0 when nobody is signed in, or a gate keeps the account from all this. */
export function signedInId(): number {
  const { status, user } = useChat.getState()
  return status === 'signedIn' && !gateOf(user) ? (user?.id ?? 0) : 0
}

/** The word by which the service refused. */
export const refusalWord = (failure: unknown): string | null =>
  failure instanceof ApiError ? failure.code || failure.message : null

export const isContactsOff = (failure: unknown): boolean =>
  refusalWord(failure) === 'contacts_off' || (failure instanceof ApiError && failure.status === 404)
