export { AccountGateScreen as default } from '@/auth/AccountGateScreen'
