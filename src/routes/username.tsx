export { UsernameScreen as default } from '@/settings/account/UsernameScreen'
