import { t } from '@/i18n/text'
import { UnbuiltScreen } from '@/ui/UnbuiltScreen'

export default function AccountRemovalScreen() {
  return <UnbuiltScreen title={t('removal.title')} />
}
