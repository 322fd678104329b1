import { Icon } from '../Icon'
import type { IconName } from '../iconPaths'

/** The icon of a menu's row, in the row's own colour. */
export const menuIcon = (name: IconName) => (color: string) => <Icon name={name} size={19} color={color} />
