import { searchFor } from '@/core/searchFor'
import { t } from '@/i18n/text'
import type { Conversation } from '@/messaging/messages/records'

/** Names as the rows carry them: those that the user has given are not looked at here. */
export const forwardTitle = ({ isSaved, name }: Conversation): string =>
  isSaved ? t('chats.saved') : (name ?? '')

/** The chats that the user can write in, in the order given. */
export function forwardTargets(rows: readonly Conversation[], typed: string): Conversation[] {
  const isFound = searchFor(typed)
  return rows.filter((row) => !row.isService && !row.otherUser?.isSystem && isFound(forwardTitle(row)))
}
