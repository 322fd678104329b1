import type { RefObject } from 'react'

/** For a field that is written in without being pressed first; a phone's keyboard comes only with the focus. */
export function useStrayLetters(_field: RefObject<object | null>): void {}
