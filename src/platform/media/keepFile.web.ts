/** The files of a page end with it. */
export const filesStay = false
export const keepFile = (_uri: string, _name: string): string | null => null
