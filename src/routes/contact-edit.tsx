import { t } from '@/i18n/text'
import { UnbuiltScreen } from '@/ui/UnbuiltScreen'

export default function ContactEditScreen() {
  return <UnbuiltScreen title={t('contacts.edit')} />
}
