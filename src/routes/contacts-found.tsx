import { t } from '@/i18n/text'
import { UnbuiltScreen } from '@/ui/UnbuiltScreen'

export default function ContactsFoundScreen() {
  return <UnbuiltScreen title={t('contacts.foundTitle')} />
}
