import { t } from '@/i18n/text'
import { UnbuiltScreen } from '@/ui/UnbuiltScreen'

export default function ServerScreen() {
  return <UnbuiltScreen title={t('srv.serversTitle')} />
}
