import { textRun } from '@/chat/texts/textRun'
import { fieldDir, writtenDir } from '@/i18n/direction'

/** In px. */
export const FIELD = { maxHeight: 132, space: 8, side: 4 } as const

export const fieldText = (fontSize: number) => ({ fontSize, lineHeight: Math.round(fontSize * 1.47) })

export const fieldRun = (text: string, hint: string) => textRun(text, fieldDir(text, writtenDir(hint)))
