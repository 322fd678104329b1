import type { RowGlideProps } from './rowGlideTypes'

/** The rows of a phone's list glide by themselves. */
export const RowGlide = ({ children }: RowGlideProps) => children
