export { AccountGateScreen as default } from '@/auth/gates/AccountGateScreen'
