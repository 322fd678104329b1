import { t } from '@/i18n/text'
import { UnbuiltScreen } from '@/ui/UnbuiltScreen'

export default function CallScreen() {
  return <UnbuiltScreen title={t('info.call')} />
}
