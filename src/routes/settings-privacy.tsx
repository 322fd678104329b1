import { t } from '@/i18n/text'
import { UnbuiltScreen } from '@/ui/UnbuiltScreen'

export default function PrivacySettings() {
  return <UnbuiltScreen title={t('sec.title')} />
}
