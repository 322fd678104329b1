import type { PermissionResponse } from 'expo'
import { Contact, ContactField, getPermissionsAsync, requestPermissionsAsync } from 'expo-contacts'
import type { PhoneBook, PhoneBookPermission } from '@/platform/types'

async function stateOf(asking: Promise<PermissionResponse>): Promise<PhoneBookPermission> {
  try {
    const answer = await asking
    if (answer.granted) return 'granted'
    if (answer.status !== 'denied') return 'undetermined'
    return answer.canAskAgain ? 'denied' : 'blocked'
  } catch {
    return 'blocked'
  }
}

const FIELDS = [
  ContactField.GIVEN_NAME,
  ContactField.FAMILY_NAME,
  ContactField.FULL_NAME,
  ContactField.PHONES,
] as const

export const phoneBook: PhoneBook = {
  permission: () => stateOf(getPermissionsAsync()),
  ask: () => stateOf(requestPermissionsAsync()),
  async read() {
    const people = await Contact.getAllDetails(FIELDS)
    return people.map((person) => ({
      firstName: person.givenName ?? '',
      lastName: person.familyName ?? '',
      name: person.fullName ?? '',
      numbers: (person.phones ?? []).flatMap(({ number }) => (number ? [number] : [])),
    }))
  },
}
