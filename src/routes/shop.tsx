import { t } from '@/i18n/text'
import { UnbuiltScreen } from '@/ui/UnbuiltScreen'

export default function ShopScreen() {
  return <UnbuiltScreen title={t('me.shop')} />
}
