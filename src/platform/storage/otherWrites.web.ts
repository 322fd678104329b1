/** Hears when another window of the app has written the file: this one would write over it. */
export function onOtherWrite(name: string, listener: () => void): void {
  if (typeof window === 'undefined') return
  window.addEventListener('storage', ({ key }) => {
    if (key === name) listener()
  })
}
