import { draw, dress, make, say } from './kit'

const code = location.pathname.split('/').pop() ?? ''

async function post<Answer>(path: string, body: object, token?: string): Promise<Answer> {
  const headers = { 'Content-Type': 'application/json', ...(token && { Authorization: `Bearer ${token}` }) }
  const answer = await fetch(`/api${path}`, { method: 'POST', headers, body: JSON.stringify(body) })
  const reply = (await answer.json()) as Answer & { error?: string }
  if (!answer.ok) throw new Error(reply.error)
  return reply
}

const field = (name: string, type: string, label: string) =>
  make('input', { name, type, placeholder: label, 'aria-label': label, required: true })

/** Where a group's link leads whoever has it. */
function showForm(reason = ''): void {
  const join = async (event: Event) => {
    event.preventDefault()
    const { identifier, password } = Object.fromEntries(new FormData(event.target as HTMLFormElement))
    try {
      const { token } = await post<{ token: string }>('/auth/login', { identifier, password })
      const { name } = await post<{ name: string }>(`/chats/join/${code}`, {}, token)
      draw(make('h1', {}, name), make('p', {}, say('به گروه پیوستید.', 'You are in the group now.')))
    } catch (failure) {
      showForm((failure as Error).message)
    }
  }
  draw(
    make('h1', {}, say('دعوت به گروه', 'You are invited to a group')),
    make(
      'form',
      { class: 'row', onsubmit: (event) => void join(event) },
      field('identifier', 'text', say('نام کاربری', 'Username')),
      field('password', 'password', say('رمز عبور', 'Password')),
      make('button', { class: 'main' }, say('پیوستن', 'Join')),
    ),
    make('p', { class: 'hint', role: 'alert' }, reason),
  )
}

dress(say('دعوت به گروه', 'Invitation'))
showForm()
