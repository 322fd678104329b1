import { apiErrorText } from '@/core/service/serverErrorText'
import { SessionOver } from '@/core/session/sessionGuard'
import type { CodeTexts } from '@/i18n/codeTexts'
import { toast } from './toast'

interface Words {
  icon?: string
  /** What the service's codes mean here. */
  codes?: CodeTexts
}

/** Says why a request failed, unless it was one of a session that is over. */
export function tellFailure(failure: unknown, fallback: string, { icon, codes }: Words = {}): void {
  if (!(failure instanceof SessionOver)) toast(apiErrorText(failure, fallback, codes), icon)
}
