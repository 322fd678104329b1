export { VoiceSettings as default } from '@/settings/pages/VoiceSettings'
