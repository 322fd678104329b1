import { eventHub } from '../eventHub'
import type { SoundEvents } from './callSoundTypes'

/** What the call's sound tells. */
export const { tell: tellSound, on: onSound } = eventHub<SoundEvents>()
