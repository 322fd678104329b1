export { ContactsScreen as default } from '@/people/contacts/ContactsScreen'
