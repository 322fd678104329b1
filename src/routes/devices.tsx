import { t } from '@/i18n/text'
import { UnbuiltScreen } from '@/ui/UnbuiltScreen'

export default function DevicesScreen() {
  return <UnbuiltScreen title={t('devices.title')} />
}
