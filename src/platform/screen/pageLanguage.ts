/** A phone reads each text in the language that it finds in it. */
export function setPageLanguage(_lang: string): void {}
