import { t } from '@/i18n/text'
import { UnbuiltScreen } from '@/ui/UnbuiltScreen'

export default function ServerMembersScreen() {
  return <UnbuiltScreen title={t('info.members')} />
}
