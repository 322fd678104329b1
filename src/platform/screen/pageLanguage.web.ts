/** Screen readers choose their voice by it. */
export function setPageLanguage(lang: string): void {
  document.documentElement.lang = lang
}
