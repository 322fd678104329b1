import { t } from '@/i18n/text'
import { UnbuiltScreen } from '@/ui/UnbuiltScreen'

export default function ServerSettingsScreen() {
  return <UnbuiltScreen title={t('srv.settings')} />
}
