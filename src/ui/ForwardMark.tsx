import { isFa } from '@/i18n/langState'
import { Icon } from './Icon'
import { colors } from './theme'

/** Points the way that the language is read: there is more behind this row. */
export const ForwardMark = ({ color = colors.textMuted }: { color?: string }) => (
  <Icon name={isFa() ? 'chevron-left' : 'chevron-right'} size={18} color={color} />
)
