export { ServerMembersScreen as default } from '@/servers/members/ServerMembersScreen'
