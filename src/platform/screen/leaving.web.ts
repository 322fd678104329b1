/** The page ends with its window, or with one back too many: while something runs in it the browser asks first. */
export function askBeforeLeaving(isBusy: () => boolean): void {
  window.addEventListener('beforeunload', (event) => {
    if (isBusy()) event.preventDefault()
  })
}
