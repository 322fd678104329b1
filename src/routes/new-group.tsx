import { t } from '@/i18n/text'
import { UnbuiltScreen } from '@/ui/UnbuiltScreen'

export default function NewGroupScreen() {
  return <UnbuiltScreen title={t('chats.newGroup')} />
}
