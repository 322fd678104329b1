import { api } from '@/core/service/api'
import { apiErrorText } from '@/core/service/serverErrorText'
import { SITE_URL } from '@/core/service/serviceAddress'
import { sessionGuard } from '@/core/session/sessionGuard'
import { CONTACT_INVITE_ERRORS } from '@/i18n/codeTexts'
import { t } from '@/i18n/text'
import type { PhoneKey } from '@/messaging/people/phoneBookRules'
import { links } from '@/platform/otherApps/links'
import { toast } from '@/ui/toast/toast'

export const inviteSmsUrl = (phone: PhoneKey, text: string): string =>
  `sms:${phone}?body=${encodeURIComponent(text)}`

/** Notes the invitation and writes a message about it. Never fails: true once the service has taken it. */
export async function inviteFlow(phone: PhoneKey): Promise<boolean> {
  const isCurrent = sessionGuard()
  try {
    await api.invites.create(phone)
  } catch (failure) {
    if (isCurrent()) toast(apiErrorText(failure, t('contacts.inviteFailed'), CONTACT_INVITE_ERRORS))
    return false
  }
  if (!isCurrent()) return true
  await links
    .open(inviteSmsUrl(phone, t('contacts.inviteText', { url: SITE_URL })))
    .catch(() => toast(t('contacts.smsFailed')))
  return true
}
