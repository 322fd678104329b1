import { softKeyboard } from './softKeyboard.web'

/**
 * The web's lists take any scroll for a finger's: a letter that made a scrolled list shorter would end the
 * typing. They take the touch over only once a finger moves them.
 */
export const hideOnDrag = { onResponderGrant: () => softKeyboard.hide() }
