import { langDir, writtenDir } from '@/i18n/direction'
import { textAt } from '@/ui/text/textAt'

// The servers tab is laid out from the side where the language begins to write.

export const panelRtl = (): boolean => langDir() === 'rtl'

export const panelRow = () => (panelRtl() ? 'row-reverse' : 'row')

export const panelText = () => textAt(panelRtl() ? 'right' : 'left', langDir())

/** A name stands where the row begins, and runs its own way. */
export const endAligned = (text: string) => textAt(panelRtl() ? 'right' : 'left', writtenDir(text))
