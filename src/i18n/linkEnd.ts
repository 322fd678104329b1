/** Closes the pattern of an address in a text: the full stop behind it belongs to the sentence. */
export const LINK_END = '(?<![.,:;!?…،؛؟])'
