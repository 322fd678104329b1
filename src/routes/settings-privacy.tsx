export { PrivacySettings as default } from '@/settings/pages/PrivacySettings'
