import type {
  BlockedPerson,
  Contact,
  ContactList,
  ContactSyncAnswer,
  ContactSyncBody,
  Feedback,
  Friendship,
  Path,
  Person,
} from '@/core/protocol'
import { readFriendships, readPeople } from '@/core/session/userRecord'
import { encodePart } from '@/core/textCut'
import { done, list, record } from './apiAnswers'

type AbuseReason = 'scam' | 'unethical' | 'violence' | 'spam' | 'false'

export type AbuseReport = { reason: AbuseReason; note?: string } & (
  { kind: 'user'; userId: number } | { kind: 'message'; messageId: number }
)

interface FeedbackNote {
  kind: Feedback['kind']
  text: string
  page: string
  client: string
}

const contacts = {
  list: () => record<ContactList>('GET', '/contacts'),
  syncState: (deviceId: string) =>
    record<{ on: boolean; digest: string | null }>('GET', `/contacts/sync?device=${encodePart(deviceId)}`),
  sync: (body: ContactSyncBody) => record<ContactSyncAnswer>('POST', '/contacts/sync', body),
  setSync: (device: string, on: boolean) => done('PUT', '/contacts/sync', { device, on }),
  add: (body: Pick<Contact, 'phone' | 'firstName' | 'lastName'>) =>
    record<{ contact: Contact }>('POST', '/contacts', body),
  edit: (contactId: number, body: Pick<Contact, 'firstName' | 'lastName'>) =>
    done('PATCH', `/contacts/${contactId}`, body),
  remove: (contactId: number) => done('DELETE', `/contacts/${contactId}`),
  removeAll: () => done('DELETE', '/contacts'),
}

const invites = {
  create: (phone: string) => done('POST', '/invites', { phone }),
}

export const peopleApi = {
  sendFeedback: (body: FeedbackNote) => done('POST', '/feedback', body),
  /** `before`: the oldest item shown. */
  myFeedback: (before?: number) =>
    record<{ items: Feedback[]; more: boolean }>('GET', `/feedback/mine${before ? `?before=${before}` : ''}`),
  reportAbuse: (body: AbuseReport) => done('POST', '/reports', body),

  userProfile: (userId: number) => record<{ banner?: Path | null }>('GET', `/users/${userId}`),
  searchUsers: async (query: string): Promise<Person[]> =>
    readPeople(await list('GET', `/users/search?q=${encodePart(query)}`)),
  blockedList: () => list<BlockedPerson>('GET', '/users/blocked/list'),
  block: (userId: number) => done('POST', `/users/block/${userId}`),
  unblock: (userId: number) => done('DELETE', `/users/block/${userId}`),
  friends: async (status: 'accepted' | 'pending' = 'accepted'): Promise<Friendship[]> =>
    readFriendships(await list('GET', `/friends?status=${status}`)),
  incomingFriendRequests: async (): Promise<Friendship[]> =>
    readFriendships(await list('GET', '/friends/requests/incoming')),
  sendFriendRequest: (username: string) =>
    record<{ message?: string }>('POST', '/friends/request', { username }),
  acceptFriend: (requestId: number) => done('POST', `/friends/${requestId}/accept`),
  rejectFriend: (requestId: number) => done('POST', `/friends/${requestId}/reject`),
  friendNicknames: () => record<Record<number, string>>('GET', '/friends/nicknames'),

  contacts,
  invites,
}
