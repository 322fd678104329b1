import { useMemo } from 'react'
import { useNameMaps } from '@/core/displayNames'
import { foldSearch } from '@/core/searchFor'
import { useChat } from '@/messaging/chats/chatStore'
import { notOnTavik } from '@/messaging/people/contactListRules'
import { useContacts } from '@/messaging/people/contactsStore'
import type { PhoneBookEntry } from '@/messaging/people/phoneBookRules'
import { contactItems, findInvitees, itemOffsets, shownContacts } from './contactItemRules'

const NOBODY: PhoneBookEntry[] = []

/** The contacts screen's list, as the stores and the search have it now. */
export function useShownContacts(typed: string, now: number) {
  const names = useNameMaps()
  const rows = useContacts((state) => state.rows)
  // Without them everybody in the phone book would seem to be without an account.
  const book = useContacts((state) => (state.loaded ? state.book : NOBODY))
  const matchedKeys = useContacts((state) => state.matchedKeys)
  const hiddenKeys = useContacts((state) => state.hiddenKeys)
  const lastSeenAt = useChat((state) => state.lastSeenAt)

  const people = useMemo(
    () => shownContacts(rows, { typed, names, lastSeenAt, now }),
    [rows, typed, names, lastSeenAt, now],
  )
  const invitees = useMemo(
    () => findInvitees(notOnTavik(book, matchedKeys, hiddenKeys), typed),
    [book, matchedKeys, hiddenKeys, typed],
  )
  const isSearching = foldSearch(typed) !== ''
  return useMemo(() => {
    const items = contactItems(people, invitees, isSearching)
    return { items, offsets: itemOffsets(items), isSearching }
  }, [people, invitees, isSearching])
}
