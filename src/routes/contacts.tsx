import { t } from '@/i18n/text'
import { UnbuiltScreen } from '@/ui/UnbuiltScreen'

export default function ContactsScreen() {
  return <UnbuiltScreen title={t('contacts.title')} />
}
