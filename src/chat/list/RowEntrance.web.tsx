import type { ReactNode } from 'react'

/** `RowGlide` brings new rows along with the others. */
export const RowEntrance = ({ children }: { children: ReactNode }) => children
