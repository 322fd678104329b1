export { AppearanceSettings as default } from '@/settings/pages/AppearanceSettings'
