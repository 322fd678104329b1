export { ServerSettingsScreen as default } from '@/servers/settings/ServerSettingsScreen'
