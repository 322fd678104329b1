import type { Presence } from '@/core/protocol'
import { t } from '@/i18n/text'
import { colors } from '@/ui/theme'
import type { SheetChoice } from '../kit/ChoiceSheet'

type StatusChoice = SheetChoice<Presence> & { color: string }

export const statusChoices = (): [StatusChoice, ...StatusChoice[]] => [
  { value: 'online', label: t('status.online'), color: colors.success },
  { value: 'busy', label: t('settings.statusBusy'), hint: t('settings.statusBusyDesc'), color: colors.busy },
  {
    value: 'offline',
    label: t('settings.statusInvisible'),
    hint: t('settings.statusInvisibleDesc'),
    color: colors.textMuted,
  },
]

/** How a status looks; who has none, or an unknown one, is online. */
export function statusLook(status: string | null | undefined): StatusChoice {
  const choices = statusChoices()
  return choices.find(({ value }) => value === status) ?? choices[0]
}
