import { t } from '@/i18n/text'
import { UnbuiltScreen } from '@/ui/UnbuiltScreen'

export default function NotificationsSettings() {
  return <UnbuiltScreen title={t('settings.notifications')} />
}
