import type { TextStyle } from 'react-native'
import { isFa } from '@/i18n/langState'

const STEADY: TextStyle = { fontVariant: ['tabular-nums'] }

/** For a time that runs: digits of one width stand still. Persian ones are so unlike that they would fall apart. */
export const steadyDigits = (): TextStyle | null => (isFa() ? null : STEADY)
