import { api } from '@/core/api'
import { SITE_URL } from '@/core/serverAddress'
import { apiErrorText } from '@/core/serverErrorText'
import { sessionGuard } from '@/core/sessionGuard'
import { CONTACT_INVITE_ERRORS } from '@/i18n/codeTexts'
import { t } from '@/i18n/text'
import type { PhoneKey } from '@/messaging/people/phoneBookRules'
import { links } from '@/platform/links'
import { toast } from '@/ui/toast'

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
