import { t } from '@/i18n/text'
import { UnbuiltScreen } from '@/ui/UnbuiltScreen'

export default function FriendsScreen() {
  return <UnbuiltScreen title={t('friends.title')} />
}
