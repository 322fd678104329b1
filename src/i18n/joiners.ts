/** U+200C may be lost on the way from or to the service, so its sentences are compared without it. */
export const withoutJoiners = (text: string): string => text.replaceAll('\u200c', '')
