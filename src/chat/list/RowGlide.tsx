import type { RowGlideProps } from './rowGlideTypes'

/** Only a browser can tell where the rows will stand before it shows them there. */
export const RowGlide = ({ children }: RowGlideProps) => children
