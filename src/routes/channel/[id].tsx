export { ChannelScreen as default } from '@/servers/channel/ChannelScreen'
