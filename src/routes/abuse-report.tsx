import { t } from '@/i18n/text'
import { UnbuiltScreen } from '@/ui/UnbuiltScreen'

export default function AbuseReportScreen() {
  return <UnbuiltScreen title={t('abuse.title')} />
}
