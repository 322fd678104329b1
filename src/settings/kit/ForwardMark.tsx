import { isFa } from '@/i18n/language'
import { Icon } from '@/ui/Icon'
import { colors } from '@/ui/theme'

/** Points the way that the language is read: there is more behind this row. */
export const ForwardMark = ({ color = colors.textMuted }: { color?: string }) => (
  <Icon name={isFa() ? 'chevron-left' : 'chevron-right'} size={18} color={color} />
)
