import { t } from '@/i18n/text'
import { UnbuiltScreen } from '@/ui/UnbuiltScreen'

export default function MeScreen() {
  return <UnbuiltScreen title={t('me.title')} />
}
