import { apiErrorText } from '@/core/service/serverErrorText'
import { sessionGuard } from '@/core/session/sessionGuard'
import type { CodeTexts } from '@/i18n/codeTexts'
import { toast } from './toast'

interface Outcome {
  done?: string
  /** Beside `done`. */
  icon?: string
  failed: string
  failedIcon?: string
  /** What the service's codes mean here. */
  codes?: CodeTexts
}

/** Says how a request ended, unless another account is in front by then. True when it was done. */
export async function tellOutcome(
  request: Promise<unknown>,
  { done, icon, failed, failedIcon, codes }: Outcome,
): Promise<boolean> {
  const isCurrent = sessionGuard()
  try {
    await request
    if (done && isCurrent()) toast(done, icon)
    return isCurrent()
  } catch (error) {
    if (isCurrent()) toast(apiErrorText(error, failed, codes), failedIcon)
    return false
  }
}
