export { AccountRemovalScreen as default } from '@/auth/removal/AccountRemovalScreen'
