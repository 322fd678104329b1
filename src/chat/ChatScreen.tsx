import { t } from '@/i18n/text'
import { UnbuiltScreen } from '@/ui/UnbuiltScreen'

export function ChatScreen() {
  return <UnbuiltScreen title={t('nav.dms')} />
}
