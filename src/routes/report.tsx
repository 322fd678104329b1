import { t } from '@/i18n/text'
import { UnbuiltScreen } from '@/ui/UnbuiltScreen'

export default function ReportScreen() {
  return <UnbuiltScreen title={t('report.title')} />
}
