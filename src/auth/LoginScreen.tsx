import { t } from '@/i18n/text'
import { UnbuiltScreen } from '@/ui/UnbuiltScreen'

export function LoginScreen() {
  return <UnbuiltScreen title={t('login.title')} />
}
