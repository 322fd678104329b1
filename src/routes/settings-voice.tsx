import { t } from '@/i18n/text'
import { UnbuiltScreen } from '@/ui/UnbuiltScreen'

export default function VoiceSettings() {
  return <UnbuiltScreen title={t('settings.voice')} />
}
