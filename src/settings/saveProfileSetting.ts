import { patchAccount } from '@/accounts/sessionWatch'
import type { User } from '@/core/protocol'
import { api } from '@/core/service/api'
import type { ProfileChange } from '@/core/service/apiAccount'
import { apiErrorText } from '@/core/service/serverErrorText'
import { t } from '@/i18n/text'
import { useChat } from '@/messaging/chats/chatStore'
import { toast } from '@/ui/toast/toast'

type Field = Exclude<keyof ProfileChange, 'currentPassword' | 'newPassword'>

interface Saving {
  /** What the service holds. */
  confirmed: unknown
  wanted: unknown
  end: Promise<void>
}

/** By account and field: two requests side by side could reach the service in the wrong order. */
const savings = new Map<string, Saving>()

async function run(userId: number, field: Field, saving: Saving): Promise<void> {
  const isFront = () => useChat.getState().user?.id === userId
  while (saving.wanted !== saving.confirmed && isFront()) {
    const sent = saving.wanted
    try {
      await api.updateProfile({ [field]: sent })
      saving.confirmed = sent
    } catch (error) {
      // A newer choice still has its own chance.
      if (saving.wanted !== sent) continue
      saving.wanted = saving.confirmed
      patchAccount(userId, { [field]: saving.confirmed })
      if (isFront()) toast(apiErrorText(error, t('settings.error')))
    }
  }
  // The user left with a choice still waiting.
  if (saving.wanted !== saving.confirmed) patchAccount(userId, { [field]: saving.confirmed })
}

/** Shows a setting of the account at once, and the last one that the service took if it refuses. */
export async function saveProfileSetting<Name extends Field>(
  name: Name,
  value: User[Name],
): Promise<boolean> {
  const { user } = useChat.getState()
  if (!user) return false
  const key = `${user.id} ${name}`
  const under = savings.get(key)
  if (!under && user[name] === value) return true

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
