export { TwoFactorScreen as default } from '@/settings/account/TwoFactorScreen'
