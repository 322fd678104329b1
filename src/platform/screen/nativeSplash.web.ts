const FADE_MS = 200
let fadeMs = FADE_MS

/** The picture that the page itself brings, shown until the program is loaded. */
export const nativeSplash = {
  keep(): void {},
  setFade(ms: number): void {
    fadeMs = ms
  },
  hide(): void {
    const picture = document.getElementById('splash')
    if (!picture) return
    const gone = picture.animate({ opacity: [1, 0] }, { duration: fadeMs, fill: 'forwards' })
    gone.onfinish = () => picture.remove()
  },
}
