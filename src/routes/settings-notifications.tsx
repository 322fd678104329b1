export { NotificationsSettings as default } from '@/settings/pages/NotificationsSettings'
