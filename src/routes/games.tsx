import { t } from '@/i18n/text'
import { UnbuiltScreen } from '@/ui/UnbuiltScreen'

export default function GamesScreen() {
  return <UnbuiltScreen title={t('games.title')} />
}
