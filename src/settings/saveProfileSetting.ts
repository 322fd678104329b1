import { patchAccount, refreshMe } from '@/accounts/accountRecord'
import type { User } from '@/core/protocol'
import { api } from '@/core/service/api'
import type { ProfileChange } from '@/core/service/apiAccount'
import { isUnanswered, RETRY_MS } from '@/core/service/apiError'
import { apiErrorText } from '@/core/service/serverErrorText'
import { getSocket, registerSocketHandlers } from '@/core/service/socket'
import { succeeds } from '@/core/succeeds'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { toast } from '@/ui/toast/toast'

type Field = Exclude<keyof ProfileChange, 'currentPassword' | 'newPassword'>

interface Saving {
  /** What the service holds, as far as is known. */
  confirmed: unknown
  wanted: unknown
  end: Promise<void>
}

const keyOf = (userId: number, field: Field) => `${userId} ${field}`

/** By account and field: two requests side by side could reach the service in the wrong order. */
const savings = new Map<string, Saving>()
/** An answer was lost, so the service may hold the new value or the old one. */
const unsure = new Set<string>()
/** What the line loses with that answer is often this question too: the next line asks it again. */
let isOutdated = false

async function askRecord(): Promise<void> {
  isOutdated = !(await succeeds(refreshMe()))
  // The next line may be there already: it came while the question was still lost with the last one.
  if (isOutdated && getSocket()?.connected) setTimeout(() => void (isOutdated && askRecord()), RETRY_MS)
}
registerSocketHandlers({ connect: () => void (isOutdated && askRecord()) })

async function run(userId: number, field: Field, saving: Saving): Promise<void> {
  const key = keyOf(userId, field)
  while (saving.wanted !== saving.confirmed || unsure.has(key)) {
    const sent = saving.wanted
    try {
      await api.updateProfile({ [field]: sent }, userId)
      unsure.delete(key)
      saving.confirmed = sent
      // A record that was read meanwhile may have brought the old value back.
      patchAccount(userId, { [field]: saving.wanted })
    } catch (error) {
      if (isUnanswered(error)) unsure.add(key)
      // A newer choice still has its own chance.
      if (saving.wanted !== sent) continue
      saving.wanted = saving.confirmed
      patchAccount(userId, { [field]: saving.confirmed })
      if (useChat.getState().user?.id === userId) toast(apiErrorText(error, t('settings.error')))
      if (unsure.has(key)) void askRecord()
      return
    }
  }
}

/** Shows a setting of the account at once, and the last one that the service took if it refuses. */
export async function saveProfileSetting<Name extends Field>(
  name: Name,
  value: User[Name],
): Promise<boolean> {
  const { user } = useChat.getState()
  if (!user) return false
  const key = keyOf(user.id, name)
  const under = savings.get(key)
  if (!under && user[name] === value && !unsure.has(key)) return true

  const saving = under ?? { confirmed: user[name], wanted: value, end: Promise.resolve() }
  saving.wanted = value
  patchAccount(user.id, { [name]: value })
  if (!under) {
    savings.set(key, saving)
    saving.end = run(user.id, name, saving).finally(() => savings.delete(key))
  }
  await saving.end
  return saving.confirmed === value
}
