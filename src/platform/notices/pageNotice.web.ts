const open = new Map<string, Notification>()

export function closeNotice(tag: string): void {
  open.get(tag)?.close()
  open.delete(tag)
}

/** `account`: the data of its notices. */
export function closeNoticesOf(account: number): void {
  for (const [tag, notice] of open) if (notice.data === account) closeNotice(tag)
}

/** null in a phone's browser, which lets no page show one. */
function madeNotice(title: string, options: NotificationOptions): Notification | null {
  try {
    return new Notification(title, options)
  } catch {
    return null
  }
}

/** Shown while the page lives but nobody looks at it. */
export function showNotice(
  tag: string,
  title: string,
  options: NotificationOptions,
  onTouch?: () => void,
): void {
  if (typeof Notification === 'undefined' || Notification.permission !== 'granted') return
  closeNotice(tag)
  const notice = madeNotice(title, { ...options, tag })
  if (!notice) return
  open.set(tag, notice)
  notice.onclick = () => {
    window.focus()
    closeNotice(tag)
    onTouch?.()
  }
}
