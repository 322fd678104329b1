import { followSession } from '@/core/followSession'
import { sessionGuard } from '@/core/sessionGuard'

const texts = new Map<number, string>()
followSession({ end: () => texts.clear() })

/** What was written in a chat and not sent, for as long as the app runs. */
export function keptText(chatId: number): { text: string; keep: (text: string) => void } {
  const isSame = sessionGuard()
  return {
    text: texts.get(chatId) ?? '',
    keep(text) {
      if (isSame()) texts.set(chatId, text)
    },
  }
}
