import { t } from '@/i18n/text'
import { UnbuiltScreen } from '@/ui/UnbuiltScreen'

export default function AppearanceSettings() {
  return <UnbuiltScreen title={t('settings.appearance')} />
}
