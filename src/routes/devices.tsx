export { DevicesScreen as default } from '@/settings/pages/DevicesScreen'
