export { FriendsScreen as default } from '@/people/friends/FriendsScreen'
