export { ContactsFoundScreen as default } from '@/people/contacts/ContactsFoundScreen'
