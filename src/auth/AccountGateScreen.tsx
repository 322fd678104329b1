import { t } from '@/i18n/text'
import { UnbuiltScreen } from '@/ui/UnbuiltScreen'

export function AccountGateScreen() {
  return <UnbuiltScreen title={t('account.title')} />
}
