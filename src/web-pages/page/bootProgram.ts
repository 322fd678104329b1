import { postToApp } from './postToApp'

export interface BootState {
  token: string
  user: { id: number }
  /** The page that the user wants. */
  target: string
  lang: string
  /** Until when the page keeps quiet about notices and the desktop app. */
  far: number
}

const asText = (id: unknown) => String(id)

function storedUserId(): string | null {
  try {
    const user = JSON.parse(localStorage.getItem('user') ?? 'null') as { id?: unknown } | null
    return user ? asText(user.id) : null
  } catch {
    return null
  }
}

/** A language that the page remembers for itself would win over the app's. */
function dropOtherLang(lang: string): void {
  const kept = localStorage.getItem('lang-state')
  if (kept === null) return
  let value: unknown
  try {
    value = JSON.parse(kept)
  } catch {
    value = kept
  }
  if (value !== null && value !== lang) localStorage.removeItem('lang-state')
}

function fillSessionStorage(userId: number): void {
  try {
    sessionStorage.removeItem('tavik.next')
    // No call runs in the page, so it needs no test of its line.
    sessionStorage.setItem('tavik.udpViable', '0')
    sessionStorage.setItem('tavik.contactReminder', `${userId}:${Date.now()}`)
  } catch {
    // Only comfort.
  }
}

/** Hands the session to the web app, in the places where it keeps its own, and opens the wanted page. */
export function boot({ token, user, target, lang, far }: BootState): void {
  try {
    if (storedUserId() !== asText(user.id)) {
      localStorage.clear()
      try {
        sessionStorage.clear()
      } catch {
        // What is left there belongs to no session.
      }
    }
    localStorage.setItem('token', token)
    localStorage.setItem('user', JSON.stringify(user))
    localStorage.setItem('theme', 'dark')
    if (localStorage.getItem('lang') !== lang) localStorage.setItem('lang', lang)
    dropOtherLang(lang)
    localStorage.setItem('skin', 'default')
    for (const key of ['tavik-accounts', 'tavik-return-to', 'tavik.next']) localStorage.removeItem(key)
    for (const key of ['notif', 'desktop']) localStorage.setItem(`tavik.${key}-nudge-until`, String(far))
    fillSessionStorage(user.id)
  } catch (error) {
    postToApp({ type: 'boot-failed', message: error instanceof Error ? error.message : String(error) })
    return
  }
  location.replace(target)
}
