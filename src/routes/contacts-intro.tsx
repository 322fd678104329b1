import { t } from '@/i18n/text'
import { UnbuiltScreen } from '@/ui/UnbuiltScreen'

export default function ContactsIntroScreen() {
  return <UnbuiltScreen title={t('contacts.introTitle')} />
}
