import { textRun } from '@/chat/texts/textRun'
import { detectDirection } from '@/i18n/direction'

/** In px. */
export const FIELD = { maxHeight: 132, space: 8, side: 4 } as const

export const fieldText = (fontSize: number) => ({ fontSize, lineHeight: Math.round(fontSize * 1.47) })

/** An empty field runs as the hint in it does, and so does a text before its first letter. */
export const fieldRun = (text: string, hint: string) => textRun(text, detectDirection(hint, 'ltr'))
