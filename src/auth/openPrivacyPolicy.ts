import { getLang } from '@/i18n/langState'
import { t } from '@/i18n/text'
import { links } from '@/platform/otherApps/links'
import { toast } from '@/ui/toast/toast'
import { privacyPolicyUrl } from './removalRules'

export function openPrivacyPolicy(anchor?: string): void {
  links.open(privacyPolicyUrl(getLang(), anchor)).catch(() => toast(t('privacy.openFailed'), null, 4000))
}
