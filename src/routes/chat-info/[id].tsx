import { t } from '@/i18n/text'
import { UnbuiltScreen } from '@/ui/UnbuiltScreen'

export default function ChatInfoScreen() {
  return <UnbuiltScreen title={t('info.profile')} />
}
