export { ContactEditScreen as default } from '@/people/contacts/ContactEditScreen'
