/** Colours what lies behind the app, and the browser's own bar where it takes a colour. */
export function setRootColor(color: string): void {
  if (typeof document === 'undefined') return
  document.documentElement.style.backgroundColor = color
  let theme = document.querySelector<HTMLMetaElement>('meta[name="theme-color"]')
  if (!theme) {
    theme = document.createElement('meta')
    theme.name = 'theme-color'
    document.head.append(theme)
  }
  theme.content = color
}
