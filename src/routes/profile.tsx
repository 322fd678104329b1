import { t } from '@/i18n/text'
import { UnbuiltScreen } from '@/ui/UnbuiltScreen'

export default function ProfileScreen() {
  return <UnbuiltScreen title={t('profile.title')} />
}
