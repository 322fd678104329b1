export { ContactsIntroScreen as default } from '@/people/contacts/ContactsIntroScreen'
