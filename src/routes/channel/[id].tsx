import { t } from '@/i18n/text'
import { UnbuiltScreen } from '@/ui/UnbuiltScreen'

export default function ChannelScreen() {
  return <UnbuiltScreen title={t('srv.serversTitle')} />
}
