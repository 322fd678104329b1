import { api } from '@/core/service/api'
import { SITE_URL } from '@/core/service/serviceAddress'
import { CONTACT_INVITE_ERRORS } from '@/i18n/codeTexts'
import { t } from '@/i18n/text'
import type { PhoneKey } from '@/messaging/people/phoneBookRules'
import { links } from '@/platform/otherApps/links'
import { tellFailure } from '@/ui/toast/tellFailure'
import { toast } from '@/ui/toast/toast'

export const inviteSmsUrl = (phone: PhoneKey, text: string): string =>
  `sms:${phone}?body=${encodeURIComponent(text)}`

/** Notes the invitation and writes a message about it. Never fails: true once the service has taken it. */
export async function inviteFlow(phone: PhoneKey): Promise<boolean> {
  try {
    await api.invites.create(phone)
  } catch (failure) {
    tellFailure(failure, t('contacts.inviteFailed'), { codes: CONTACT_INVITE_ERRORS })
    return false
  }
  await links
    .open(inviteSmsUrl(phone, t('contacts.inviteText', { url: SITE_URL })))
    .catch(() => toast(t('contacts.smsFailed')))
  return true
}
