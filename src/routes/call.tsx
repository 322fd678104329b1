export { CallScreen as default } from '@/call-ui/screen/CallScreen'
