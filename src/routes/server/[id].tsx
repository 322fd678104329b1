export { ServerScreen as default } from '@/servers/ServerScreen'
