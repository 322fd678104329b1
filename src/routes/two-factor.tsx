import { t } from '@/i18n/text'
import { UnbuiltScreen } from '@/ui/UnbuiltScreen'

export default function TwoFactorScreen() {
  return <UnbuiltScreen title={t('twofa.title')} />
}
