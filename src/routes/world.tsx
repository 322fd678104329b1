import { t } from '@/i18n/text'
import { UnbuiltScreen } from '@/ui/UnbuiltScreen'

export default function WorldScreen() {
  return <UnbuiltScreen title={t('world.entry')} />
}
