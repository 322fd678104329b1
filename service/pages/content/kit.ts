import { io, type Socket } from 'socket.io-client'
import type { User } from '@/core/protocol'
import type { PageToService, ServiceToPage } from '../pageProtocol'

type PageSocket = Socket<ServiceToPage, PageToService>

type Child = Node | string | null | false

/** An element with its attributes and listeners ("onclick"), and what stands in it. */
export function make(
  tag: string,
  attributes: Record<string, string | boolean | ((event: Event) => void) | undefined> = {},
  ...children: Child[]
): HTMLElement {
  const element = document.createElement(tag)
  for (const [name, value] of Object.entries(attributes)) {
    if (typeof value === 'function') element.addEventListener(name.slice(2), value)
    else if (value === true) element.setAttribute(name, '')
    else if (typeof value === 'string') element.setAttribute(name, value)
  }
  element.append(...children.filter((child) => child !== null && child !== false))
  return element
}

export function draw(...children: Child[]): void {
  document
    .getElementById('root')
    ?.replaceChildren(...children.filter((child) => child !== null && child !== false))
}

const isEnglish = () => localStorage.getItem('lang') === 'en'

export const say = (fa: string, en: string): string => (isEnglish() ? en : fa)

export function dress(title: string): void {
  document.title = title
  document.documentElement.lang = isEnglish() ? 'en' : 'fa'
  document.documentElement.dir = isEnglish() ? 'ltr' : 'rtl'
}

/** The user whom the app has signed in, if any. */
export function signedIn(): { token: string; user: User } | null {
  const token = localStorage.getItem('token')
  const user = localStorage.getItem('user')
  return token && user ? { token, user: JSON.parse(user) as User } : null
}

export const connect = (token: string): PageSocket => io({ auth: { token }, transports: ['websocket'] })

export async function ask<Answer>(method: string, path: string, body?: object): Promise<Answer> {
  const answer = await fetch(`/api${path}`, {
    method,
    headers: { Authorization: `Bearer ${signedIn()?.token}`, 'Content-Type': 'application/json' },
    body: body && JSON.stringify(body),
  })
  if (!answer.ok) throw new Error(`${method} ${path}: ${answer.status}`)
  return (await answer.json()) as Answer
}

/** To a page of the same kind, without a load. The app's back key counts the steps. */
export function go(path: string): void {
  const { idx = 0 } = Object(history.state) as { idx?: number }
  history.pushState({ idx: idx + 1 }, '', path)
  dispatchEvent(new Event('moved'))
}

/** Draws now and whenever the address changes. */
export function follow(render: () => void): void {
  addEventListener('moved', render)
  addEventListener('popstate', render)
  render()
}

export const nobody = (): HTMLElement =>
  make(
    'p',
    { class: 'hint' },
    say('این صفحه از درون برنامه باز می\u200cشود.', 'This page opens inside the app.'),
  )
