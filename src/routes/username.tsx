import { t } from '@/i18n/text'
import { UnbuiltScreen } from '@/ui/UnbuiltScreen'

export default function UsernameScreen() {
  return <UnbuiltScreen title={t('uname.title')} />
}
