export { ChatInfoScreen as default } from '@/groups/ChatInfoScreen'
